/** What the site accepts in a skin, by its own list. */
export const propertyFamilies = list(`
  background border column cue flex font layer-background layout-grid list-style margin
  marker outline overflow padding page-break pause scrollbar text transform transition
`);

/**
 * The order of the names here is the order in which they come out, since nothing sorts them later.
 * The two lists are not compared with each other either: cue and font stand in both, once as a
 * family and once as a property of their own, and appear in each result.
 */
export const singleProperties = list(`
  -replace -use-link-source accelerator accent-color align-content align-items align-self
  alignment-adjust alignment-baseline appearance aspect-ratio azimuth baseline-shift
  behavior binding bookmark-label bookmark-level bookmark-target bottom box-align
  box-direction box-flex box-flex-group box-lines box-orient box-pack box-shadow box-sizing
  caption-side clear clip color color-profile color-scheme content counter-increment
  counter-reset crop cue cue-after cue-before cursor direction display dominant-baseline
  drop-initial-after-adjust drop-initial-after-align drop-initial-before-adjust
  drop-initial-before-align drop-initial-size drop-initial-value elevation empty-cells fill
  filter fit fit-position float float-offset font font-effect font-emphasize
  font-emphasize-position font-emphasize-style font-family font-size font-size-adjust
  font-smooth font-stretch font-style font-variant font-weight grid-columns grid-rows
  hanging-punctuation height hyphenate-after hyphenate-before hyphenate-character
  hyphenate-lines hyphenate-resource hyphens icon image-orientation image-resolution
  ime-mode include-source inline-box-align justify-content layout-flow left letter-spacing
  line-break line-height line-stacking line-stacking-ruby line-stacking-shift
  line-stacking-strategy mark mark-after mark-before marks marquee-direction
  marquee-play-count marquee-speed marquee-style max-height max-width min-height min-width
  move-to nav-down nav-index nav-left nav-right nav-up opacity order orphans page
  page-policy phonemes pitch pitch-range play-during position presentation-level
  punctuation-trim quotes rendering-intent resize rest rest-after rest-before richness right
  rotation rotation-point ruby-align ruby-overhang ruby-position ruby-span size speak
  speak-header speak-numeral speak-punctuation speech-rate stress string-set stroke
  stroke-width tab-side table-layout target target-name target-new target-position top
  unicode-bibi unicode-bidi user-select vertical-align visibility voice-balance
  voice-duration voice-family voice-pitch voice-pitch-range voice-rate voice-stress
  voice-volume volume white-space white-space-collapse widows width word-break word-spacing
  word-wrap writing-mode z-index
`);

/**
 * Both constants above call this while the module loads. That works because a function declaration
 * is hoisted; as an arrow function in a constant down here it would not exist yet, and the import
 * would throw.
 */
function list(names: string): string {
  // Any run of blanks and line breaks parts two names, so the lists can be wrapped and indented
  // freely, but a name cannot contain a blank. A line break, "clear clip", another line break and
  // "color" give "clear, clip, color". Without the trim, the breaks at both ends of the template
  // would add an empty name there, and the text would begin and end with a comma.
  return names.trim().split(/\s+/).join(', ');
}
