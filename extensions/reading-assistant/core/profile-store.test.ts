import { expect, test } from 'vitest';
import { nextName, ProfileStore } from './profile-store.ts';
import { stubValueStore } from './stub-value-store.ts';

let createdCount = 0;

const profiles = new ProfileStore({
  listKey: 'profiles',
  selectedIdKey: 'selected_id',
  nounForNames: '方案',
  create: (name) => ({ id: `created_${(createdCount += 1)}`, name }),
  createFirst: () => ({ id: 'first', name: '默认' }),
});

test.each([
  { names: ['默认'], next: '方案 1' },
  { names: ['方案 1', '方案 3'], next: '方案 4' },
  { names: ['方案 02', '方案7', '我的方案 8', '方案 9 '], next: '方案 3' },
])('after $names comes $next', ({ names, next }) => {
  const named = names.map((name) => ({ id: name, name }));
  expect(nextName('方案', named)).toBe(next);
});

test('a list of profiles is never empty, nor without a selected one', () => {
  const store = stubValueStore({ profiles: 'damaged' });
  const getCurrentName = () => profiles.getCurrentProfile()?.name;
  profiles.init();
  expect(store).toEqual({ profiles: [{ id: 'first', name: '默认' }], selected_id: 'first' });

  const created = profiles.createProfile();
  expect(getCurrentName()).toBe('默认');
  profiles.setCurrentId(created);
  expect(getCurrentName()).toBe('方案 1');
  profiles.deleteProfile('first');
  expect(getCurrentName()).toBe('方案 1');
  profiles.deleteProfile(created);
  expect(getCurrentName()).toBe('默认');
});

test('a profile that another page has deleted stays deleted', () => {
  const store = stubValueStore();
  profiles.init();
  const profile = profiles.getCurrentProfile()!;
  expect(profiles.saveProfile({ ...profile, name: 'Night' })).toBe(true);
  expect(profiles.saveProfile({ ...profile, id: 'gone' })).toBe(false);
  expect(store.profiles).toEqual([{ ...profile, name: 'Night' }]);
});
