/** Every name that the extension leaves in a page or shares with its script in the page's world. */

/** On every element that the extension adds. */
export const OWN_CLASS = 'noctilumen';

/** The element whose closed shadow tree holds our images. Scripts that look for any other don't find it. */
export const GALLERY_TAG = 'noctilumen-gallery';

export const StyleClass = {
  fallback: 'noctilumen--fallback',
  userAgent: 'noctilumen--user-agent',
  text: 'noctilumen--text',
  invert: 'noctilumen--invert',
  inline: 'noctilumen--inline',
  kept: 'noctilumen--kept',
  variables: 'noctilumen--variables',
  rootVars: 'noctilumen--root-vars',
  override: 'noctilumen--override',
  sync: 'noctilumen--sync',
  fontFix: 'noctilumen--font-fix',
} as const;

/** The cascade layer of what gives way to all rules of the page. */
export const OWN_LAYER = 'noctilumen';

export const MODE_ATTRIBUTE = 'data-noctilumen-mode';
export const SCHEME_ATTRIBUTE = 'data-noctilumen-scheme';
/** Names the paints of a shape that are a ground: "fill", "stroke" or both. */
export const GROUND_ATTRIBUTE = 'data-noctilumen-ground';

export const INSTANCE_META = 'noctilumen';
export const LOCK_META = 'noctilumen-lock';

/** Begins the name of every custom property of ours. */
export const PROPERTY_PREFIX = '--noctilumen-';

/** The empty first rule by which the page-world script tells our adopted sheets from the page's. */
export const ADOPTED_OVERRIDE_SELECTOR = '#__noctilumen__adoptedOverride';

export const PageEvent = {
  startProxy: '__noctilumen__startProxy',
  findShadowHosts: '__noctilumen__findShadowHosts',
  shadowHostsFound: '__noctilumen__shadowHostsFound',
  inlineScriptsAllowed: '__noctilumen__inlineScriptsAllowed',
  cleanUp: '__noctilumen__cleanUp',
  disableConflictingPlugins: '__noctilumen__disableConflictingPlugins',
  updateSheet: '__noctilumen__updateSheet',
  adoptedStyleSheetsChange: '__noctilumen__adoptedStyleSheetsChange',
  adoptedStyleSheetChange: '__noctilumen__adoptedStyleSheetChange',
  adoptedStyleDeclarationChange: '__noctilumen__adoptedStyleDeclarationChange',
  shadowDomAttaching: '__noctilumen__shadowDomAttaching',
  takeGivenTexts: '__noctilumen__takeGivenTexts',
  givenTexts: '__noctilumen__givenTexts',
  addUndefinedResolver: '__noctilumen__addUndefinedResolver',
  isDefined: '__noctilumen__isDefined',
  blobURLCheckRequest: '__noctilumen__blobURLCheckRequest',
  blobURLCheckResponse: '__noctilumen__blobURLCheckResponse',
} as const;

/** Of the event that starts the proxy, as JSON: objects don't cross from world to world. */
export interface ProxyOptions {
  enableStyleSheetsProxy: boolean;
  enableCustomElementRegistryProxy: boolean;
}

export interface CustomElementTagDetail {
  tag: string;
}

export interface BlobURLCheckDetail {
  blobURLAllowed: boolean;
}

export const SessionKey = {
  imageDetailsPrefix: '__noctilumen__imageDetails_v2_',
  imageDetailsList: '__noctilumen__imageDetails_v2_list',
} as const;
