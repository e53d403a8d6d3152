import {
  DEFAULT_FORMAT_PARAMS,
  FORMATTING_PROFILES_KEY,
  FORMATTING_SELECTED_ID_KEY,
  type FormatParams,
  type FormattedRegion,
} from '../../core/defaults.ts';
import { ProfileStore, type Profile } from '../../core/profile-store.ts';

export interface FormattingProfile extends Profile {
  params: FormatParams;
}

const CHAPTERS = '#chapters .userstuff';
const SUMMARY = '.summary .userstuff';
const NOTES = '.notes .userstuff';
const COMMENTS = '.comment .userstuff';

/** Where the site shows what its readers and writers have written. */
const REGION_SELECTORS = new Map<FormattedRegion, string>([
  ['work_text', CHAPTERS],
  ['summary', SUMMARY],
  ['notes', NOTES],
  ['comments', COMMENTS],
  ['other', `.userstuff:not(${CHAPTERS}, ${SUMMARY}, ${NOTES}, ${COMMENTS})`],
]);

/** The reader's formats for the site's texts. */
class FormattingProfiles extends ProfileStore<FormattingProfile> {
  /** The regions in which the current profile rules the indent; none when it leaves it alone. */
  getIndentSelectors(): string[] {
    const params = this.getCurrentProfile()?.params;
    if (!params || isIndentOriginal(params)) return [];
    return getIndentedRegions(params).flatMap((region) => REGION_SELECTORS.get(region) ?? []);
  }
}

export const FormattingManager = new FormattingProfiles({
  listKey: FORMATTING_PROFILES_KEY,
  selectedIdKey: FORMATTING_SELECTED_ID_KEY,
  nounForNames: '方案',
  create: (name) => ({
    id: `fmt_${Date.now()}_${Math.floor(Math.random() * 1000)}`,
    name,
    params: DEFAULT_FORMAT_PARAMS,
  }),
  createFirst: () => [{ id: 'fmt_default', name: '默认', params: DEFAULT_FORMAT_PARAMS }],
});

export function isIndentOriginal({ indent }: FormatParams): boolean {
  return !indent || indent === 'original';
}

/** Older profiles lack them. */
export function getIndentedRegions({ indentElements }: FormatParams): FormattedRegion[] {
  return Array.isArray(indentElements) ? indentElements : DEFAULT_FORMAT_PARAMS.indentElements;
}
