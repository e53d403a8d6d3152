/** Elements within a line of text, through which a name or a sentence goes on. */
export const INLINE_TAGS: ReadonlySet<string> = new Set(
  'A B BDI BDO CODE EM I KBD MARK RP RT RUBY SAMP SPAN STRONG SUB SUP U VAR WBR'.split(' '),
);
