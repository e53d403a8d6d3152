/*
 * Checks unknown data against tables of small tests and repairs it in place. `validateSettings`
 * goes through its table key by key: a failing value is replaced by a copy of the default, failing
 * list entries are removed, and the theme is handed on to `validateTheme`, which treats its fields
 * by a table of their own. Messages are gathered in table order. A caller that needs its input
 * unchanged has to pass a copy.
 */
import { AutomationMode, DEFAULT_SETTINGS, DEFAULT_THEME, ThemeEngine } from './settings.ts';
import type {
  ActiveHoursRecord,
  AutomationRecord,
  LocationRecord,
  SettingsRecord,
  ThemeRecord,
} from './settings.ts';

type Test = (value: unknown) => boolean;
type PlainObject = Record<string, unknown>;

const isBoolean: Test = (value) => typeof value === 'boolean';

function isPlainObject(value: unknown): value is PlainObject {
  // `typeof` gives "object" for null and for arrays too, so both are ruled out by hand.
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

const isArray: Test = (value) => Array.isArray(value);

const isString: Test = (value) => typeof value === 'string';

const isNonEmptyString: Test = (value) => typeof value === 'string' && value !== '';

/**
 * An empty list passes, since `every` is true when there is nothing to test.
 */
const isArrayOfNonEmptyStrings: Test = (value) =>
  Array.isArray(value) && value.every(isNonEmptyString);

const isNonEmptyArrayOfNonEmptyStrings: Test = (value) =>
  Array.isArray(value) && value.length > 0 && isArrayOfNonEmptyStrings(value);

const isNumber: Test = (value) => typeof value === 'number' && !Number.isNaN(value);

/**
 * Both bounds are allowed. NaN fails, as its comparisons are false.
 */
function isNumberBetween(min: number, max: number): Test {
  return (value) => typeof value === 'number' && value >= min && value <= max;
}

/**
 * `includes` doesn't convert: with 0 and 1 allowed, neither "1" nor true passes.
 */
function isOneOf(...values: unknown[]): Test {
  return (value) => values.includes(value);
}

/**
 * The expression must not have the g or y flag: `test` would then remember where it stopped, and
 * the same value could pass once and fail the next time.
 */
function isRegExpMatch(expression: RegExp): Test {
  return (value) => typeof value === 'string' && expression.test(value);
}

/**
 * "24:00" fails because a leading 2 takes just 0 to 3 after it, and "9:5" because minutes need two
 * digits.
 */
export const isTime = isRegExpMatch(/^(?:[01]?\d|2[0-3]):[0-5]\d$/);

function hasRequiredProperties(record: object, keys: readonly string[]): boolean {
  return keys.every((key) => Object.hasOwn(record, key));
}

interface Validator {
  errors: string[];
  /** Replaces a value that fails by the fallback's. */
  validateProperty: (record: object, key: string, test: Test, fallback: object) => void;
  /** Removes the entries that fail. */
  validateArray: (record: object, key: string, test: Test) => void;
}

/**
 * Both methods push to the array that is handed out as `errors`, so the order of the calls is the
 * order of the report. Each validation makes its own validator, which keeps the messages of
 * different runs apart.
 */
function createValidator(): Validator {
  const errors: string[] = [];
  return {
    errors,
    validateProperty(record, key, test, fallback) {
      const fields = record as PlainObject;
      // A missing key is no fault, which is how partial settings stay partial.
      if (!Object.hasOwn(fields, key) || test(fields[key])) return;
      // The message has to be made before the next line overwrites the value it quotes.
      errors.push(`Unexpected value for "${key}": ${JSON.stringify(fields[key])}`);
      // A copy, because callers may change the repaired object, and the fallback is shared by the
      // whole program.
      fields[key] = structuredClone((fallback as PlainObject)[key]);
    },
    validateArray(record, key, test) {
      const list = (record as PlainObject)[key];
      if (!Object.hasOwn(record, key) || !Array.isArray(list)) return;
      // A set names a repeated string or number once. Objects count by identity, so two equal ones
      // are both named.
      const wrongValues = new Set<unknown>();
      const rightValues = list.filter((value) => {
        const isRight = test(value);
        if (!isRight) wrongValues.add(value);
        return isRight;
      });
      if (wrongValues.size === 0) return;
      // Refills the same array rather than assigning a new one, so whoever holds the list sees the
      // repair.
      list.splice(0, list.length, ...rightValues);
      // Entries are turned into text after their tests have run, and a theme test repairs what it
      // looks at. A theme with contrast 300 is therefore quoted with 100.
      const texts = [...wrongValues].map((value) => JSON.stringify(value));
      errors.push(`Array "${key}" has wrong values: ${texts.join('; ')}`);
    },
  };
}

/**
 * Exactly six digits: the short form "#fff" fails.
 */
const isHexColor = isRegExpMatch(/^#[0-9a-f]{6}$/i);
/**
 * The question mark after the group lets the empty string pass as well.
 */
const isOptionalColor = isRegExpMatch(/^(?:auto|#[0-9a-f]{6})?$/i);

/** In the order in which faults are reported. */
const themeTests: Record<keyof ThemeRecord, Test> = {
  mode: isOneOf(0, 1),
  brightness: isNumberBetween(0, 200),
  contrast: isNumberBetween(0, 200),
  grayscale: isNumberBetween(0, 100),
  sepia: isNumberBetween(0, 100),
  useFont: isBoolean,
  fontFamily: isNonEmptyString,
  textStroke: isNumberBetween(0, 1),
  engine: isOneOf(...Object.values(ThemeEngine)),
  stylesheet: isString,
  darkSchemeBackgroundColor: isHexColor,
  darkSchemeTextColor: isHexColor,
  lightSchemeBackgroundColor: isHexColor,
  lightSchemeTextColor: isHexColor,
  scrollbarColor: isOptionalColor,
  selectionColor: isOptionalColor,
  styleSystemControls: isBoolean,
  lightColorScheme: isNonEmptyString,
  darkColorScheme: isNonEmptyString,
  immediateModify: isBoolean,
};

/** Repairs the theme in place and tells what was wrong. */
export function validateTheme(theme: unknown): { theme: ThemeRecord; errors: string[] } {
  if (!isPlainObject(theme)) {
    return { theme: structuredClone(DEFAULT_THEME), errors: ['Theme is not a plain object'] };
  }
  const validator = createValidator();
  // Keys outside the table are not looked at, so unknown fields stay.
  for (const [key, test] of Object.entries(themeTests)) {
    validator.validateProperty(theme, key, test, DEFAULT_THEME);
  }
  // The type promises more than was checked: missing fields pass and stay missing. For settings
  // files, `fillDefaults` adds them later.
  return { theme: theme as unknown as ThemeRecord, errors: validator.errors };
}

/**
 * This repairs the theme as well, but still answers false if anything had to be repaired, so the
 * list entry that holds the theme is removed whole.
 */
const isValidTheme: Test = (theme) => validateTheme(theme).errors.length === 0;

/** A preset whose last site was taken away waits for others. */
const isPreset: Test = (preset) =>
  isPlainObject(preset) &&
  hasRequiredProperties(preset, ['id', 'name', 'urls', 'theme']) &&
  isNonEmptyString(preset.id) &&
  isNonEmptyString(preset.name) &&
  isArrayOfNonEmptyStrings(preset.urls) &&
  isValidTheme(preset.theme);

/**
 * Needs at least one site, unlike a preset.
 */
const isCustomTheme: Test = (customTheme) =>
  isPlainObject(customTheme) &&
  hasRequiredProperties(customTheme, ['url', 'theme']) &&
  isNonEmptyArrayOfNonEmptyStrings(customTheme.url) &&
  isValidTheme(customTheme.theme);

/** Whether each field that the value has passes its test. */
function isRecordOf<Fields>(tests: Record<keyof Fields, Test>): Test {
  // An empty object passes. A single wrong field fails the whole record, which `validateProperty`
  // then replaces by the complete default one.
  return (value) =>
    isPlainObject(value) &&
    Object.entries<Test>(tests).every(
      ([key, test]) => !Object.hasOwn(value, key) || test(value[key]),
    );
}

/**
 * Null is the default for a coordinate that isn't set.
 */
const isCoordinate: Test = (value) => value === null || isNumber(value);

/**
 * A value that fails `test` is replaced whole, while an entry that fails `entryTest` just drops
 * out of its list.
 */
interface SettingTest {
  test: Test;
  /** For lists: what each entry has to pass. */
  entryTest?: Test;
}

/** In the order in which faults are reported. */
const settingTests: Record<keyof SettingsRecord, SettingTest> = {
  schemeVersion: { test: isNumber },
  enabled: { test: isBoolean },
  fetchNews: { test: isBoolean },
  theme: { test: isPlainObject },
  presets: { test: isArray, entryTest: isPreset },
  customThemes: { test: isArray, entryTest: isCustomTheme },
  enabledFor: { test: isArray, entryTest: isNonEmptyString },
  disabledFor: { test: isArray, entryTest: isNonEmptyString },
  enabledByDefault: { test: isBoolean },
  changeBrowserTheme: { test: isBoolean },
  syncSettings: { test: isBoolean },
  syncSitesFixes: { test: isBoolean },
  automation: {
    test: isRecordOf<AutomationRecord>({
      enabled: isBoolean,
      mode: isOneOf(...Object.values(AutomationMode)),
      behavior: isOneOf('OnOff', 'Scheme'),
    }),
  },
  time: { test: isRecordOf<ActiveHoursRecord>({ activation: isTime, deactivation: isTime }) },
  location: {
    test: isRecordOf<LocationRecord>({ latitude: isCoordinate, longitude: isCoordinate }),
  },
  previewNewDesign: { test: isBoolean },
  previewNewestDesign: { test: isBoolean },
  enableForPDF: { test: isBoolean },
  enableForProtectedPages: { test: isBoolean },
  enableContextMenus: { test: isBoolean },
  detectDarkTheme: { test: isBoolean },
};

/**
 * Repairs settings from storage or a file in place and tells what was wrong. Missing fields stay
 * missing, unknown ones stay as they are.
 */
export function validateSettings(settings: unknown): {
  settings: Partial<SettingsRecord>;
  errors: string[];
} {
  if (!isPlainObject(settings)) {
    return {
      settings: structuredClone(DEFAULT_SETTINGS),
      errors: ['Settings are not a plain object'],
    };
  }
  const validator = createValidator();
  for (const [key, { test, entryTest }] of Object.entries(settingTests)) {
    validator.validateProperty(settings, key, test, DEFAULT_SETTINGS);
    // Comes after the check of the value itself: what was no array has by now become the default
    // list.
    if (entryTest) validator.validateArray(settings, key, entryTest);
    // Runs even if there is no theme, which makes the theme the one setting that is asked for.
    // Just the messages are taken, since an existing theme is repaired in place and the default
    // one made for a missing theme is not stored.
    if (key === 'theme') validator.errors.push(...validateTheme(settings.theme).errors);
  }
  return { settings, errors: validator.errors };
}
