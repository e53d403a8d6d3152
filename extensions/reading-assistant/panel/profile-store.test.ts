/*
 * Checks how profiles are named and how their list behaves when it is damaged, emptied or changed
 * elsewhere. The naming is tested on plain lists, the rest through FormattingManager over a
 * stubbed value store, whose contents the tests compare directly.
 */
import { expect, test } from 'vitest';
import { stubValueStore } from '../core/stub-value-store.ts';
import { nextName } from './profile-store.ts';
import { FormattingManager } from './reading-format/profiles.ts';

// The highest number counts and gaps are not filled: 1 and 3 give 4. In the last row only "方案 02"
// counts, as 2; a missing space, a prefix or a trailing space rules a name out.
test.each([
  { names: ['默认'], next: '方案 1' },
  { names: ['方案 1', '方案 3'], next: '方案 4' },
  { names: ['方案 02', '方案7', '我的方案 8', '方案 9 '], next: '方案 3' },
])('after $names comes $next', ({ names, next }) => {
  const profiles = names.map((name) => ({ id: name, name }));
  expect(nextName('方案', profiles)).toBe(next);
});

test('a list of profiles is never empty, nor without a selected one', () => {
  const store = stubValueStore({ ao3_formatting_profiles: 'damaged' });
  const getCurrentName = () => FormattingManager.getCurrentProfile()?.name;
  FormattingManager.init();
  expect(store).toMatchObject({
    ao3_formatting_profiles: [{ id: 'fmt_default', name: '默认' }],
    ao3_formatting_selected_id: 'fmt_default',
  });

  // Creating does not select, so the default stays current until setCurrentId.
  const created = FormattingManager.createProfile();
  expect(getCurrentName()).toBe('默认');
  FormattingManager.setCurrentId(created);
  expect(getCurrentName()).toBe('方案 1');
  FormattingManager.deleteProfile('fmt_default');
  expect(getCurrentName()).toBe('方案 1');
  // This was the last profile, so a default one takes its place.
  FormattingManager.deleteProfile(created);
  expect(getCurrentName()).toBe('默认');
});

test('a profile that another page has deleted stays deleted', () => {
  const store = stubValueStore();
  FormattingManager.init();
  const profile = FormattingManager.getCurrentProfile()!;
  expect(FormattingManager.saveProfile({ ...profile, name: 'Night' })).toBe(true);
  // An unknown id is refused and not added.
  expect(FormattingManager.saveProfile({ ...profile, id: 'fmt_gone' })).toBe(false);
  expect(store.ao3_formatting_profiles).toEqual([{ ...profile, name: 'Night' }]);
});
