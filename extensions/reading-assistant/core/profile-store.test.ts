/*
 * Checks how a ProfileStore names, selects, saves and deletes profiles, with a stubbed value store
 * that shows exactly what was written. The store object is shared by most of the tests, but its
 * data come from the stub that each test sets up anew.
 */
import { expect, test } from 'vitest';
import { ProfileStore } from './profile-store.ts';
import { stubValueStore } from './stub-value-store.ts';

let createdCount = 0;

const profiles = new ProfileStore({
  listKey: 'profiles',
  selectedIdKey: 'selected_id',
  nounForNames: '方案',
  create: (name) => ({ id: `created_${(createdCount += 1)}`, name }),
  createFirst: () => [{ id: 'first', name: '默认' }],
});

// The next number is one above the highest, so the gap at 2 stays open. In the last case only "方案
// 02" counts: the others lack the space, have text in front or end in a space.
test.each([
  { names: ['默认'], next: '方案 1' },
  { names: ['方案 1', '方案 3'], next: '方案 4' },
  { names: ['方案 02', '方案7', '我的方案 8', '方案 9 '], next: '方案 3' },
])('after $names comes $next', ({ names, next }) => {
  stubValueStore({ profiles: names.map((name) => ({ id: name, name })) });
  expect(profiles.getProfile(profiles.createProfile())?.name).toBe(next);
});

test('a list of profiles is never empty, nor without a selected one', () => {
  const store = stubValueStore({ profiles: 'damaged' });
  const getCurrentName = () => profiles.getCurrentProfile().name;
  expect(getCurrentName()).toBe('默认');
  // Reading a damaged list yields the first profile but repairs nothing; only init writes.
  expect(store).toEqual({ profiles: 'damaged' });
  profiles.init();
  expect(store).toEqual({ profiles: [{ id: 'first', name: '默认' }], selected_id: 'first' });

  const created = profiles.createProfile();
  // Creating a profile does not select it.
  expect(getCurrentName()).toBe('默认');
  profiles.setCurrentId(created);
  expect(getCurrentName()).toBe('方案 1');
  profiles.deleteProfile('first');
  expect(getCurrentName()).toBe('方案 1');
  // This was the last profile, so the list starts again with the one from createFirst.
  profiles.deleteProfile(created);
  expect(getCurrentName()).toBe('默认');
});

test('a profile that another page has deleted stays deleted', () => {
  const store = stubValueStore();
  profiles.init();
  const profile = profiles.getCurrentProfile();
  expect(profiles.saveProfile({ ...profile, name: 'Night' })).toBe(true);
  // An id that is not in the list is refused, not added.
  expect(profiles.saveProfile({ ...profile, id: 'gone' })).toBe(false);
  expect(store.profiles).toEqual([{ ...profile, name: 'Night' }]);
});

test('lists that share their keys leave each other alone', () => {
  const store = stubValueStore({ lists: { other: ['kept'] } });
  const list = new ProfileStore({
    listKey: 'lists',
    selectedIdKey: 'selected_ids',
    member: 'own',
    nounForNames: '方案',
    create: (name) => ({ id: 'created', name }),
    createFirst: () => [{ id: 'first', name: '默认' }],
  });
  // Works without init: the first profile is stored along with the created one, under the member's
  // name in both keys.
  list.setCurrentId(list.createProfile());
  expect(list.getCurrentProfile().name).toBe('方案 1');
  expect(store).toEqual({
    lists: {
      other: ['kept'],
      own: [
        { id: 'first', name: '默认' },
        { id: 'created', name: '方案 1' },
      ],
    },
    selected_ids: { own: 'created' },
  });
});
