import { beforeAll, beforeEach, expect, test } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import { BASE_AI_PARAMS, ProfileManager } from './parameter-profiles.ts';

beforeAll(() => {
  Logger.config.level = 'OFF';
});

beforeEach(() => {
  stubValueStore({ ao3_translation_profiles: [] });
  ProfileManager.init();
});

const idsOf = (service: string) =>
  ProfileManager.getAllProfiles()
    .filter(({ services }) => services.includes(service))
    .map(({ id }) => id);

test.each([
  { service: 'bing_translator', chunk_size: 3000, para_limit: 15, rate: 5, capacity: 20 },
  { service: 'deepseek_ai', chunk_size: 1600, para_limit: 8, rate: 5, capacity: 20 },
  { service: 'custom_1', chunk_size: 1600, para_limit: 8, rate: 0.5, capacity: 1 },
])('limits $service as the first profiles say', ({ service, rate, capacity, ...limits }) => {
  expect(ProfileManager.getParamsByEngine(service)).toMatchObject({
    ...limits,
    request_rate: rate,
    request_capacity: capacity,
  });
});

test('keeps what is stored at the next start', () => {
  ProfileManager.deleteProfile('profile_deepseek_init');
  ProfileManager.init();
  expect(ProfileManager.getProfile('profile_deepseek_init')).toBeNull();
});

test('completes stored parameters, and reads numbers that older stores hold as text', () => {
  const profile = ProfileManager.getProfile('profile_default')!;
  const params = { request_rate: '2.5', chunk_size: 'many' } as object;
  expect(ProfileManager.saveProfile({ ...profile, params })).toBe(true);
  expect(ProfileManager.getParamsByEngine('openai')).toEqual({
    ...BASE_AI_PARAMS,
    request_rate: 2.5,
  });
});

test('a service belongs to one profile', () => {
  const mine = ProfileManager.createProfile('Mine');
  ProfileManager.updateServiceAssociation(mine, ['deepseek_ai', 'openai']);
  expect(idsOf('deepseek_ai')).toEqual([mine]);
  ProfileManager.updateServiceAssociation('profile_default', ['openai']);
  expect(idsOf('openai')).toEqual(['profile_default']);
  expect(idsOf('deepseek_ai')).toEqual([mine]);
  ProfileManager.updateServiceAssociation('no such profile', ['openai']);
  expect(idsOf('openai')).toEqual(['profile_default']);
});

test('deletes a profile unless it is protected', () => {
  const mine = ProfileManager.createProfile('Mine');
  expect(ProfileManager.deleteProfile('profile_default')).toBe(false);
  expect(ProfileManager.deleteProfile(mine)).toBe('profile_default');
  expect(ProfileManager.getAllProfiles().map(({ id }) => id)).toEqual([
    'profile_default',
    'profile_traditional_init',
    'profile_deepseek_init',
  ]);
});
