/*
 * Checks, against a client started in process, what search words and playing places are still
 * there after being stored.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { LocalStorage } from '@/core/storage/local_storage';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { DramaPlaces } from './player/drama_places';
import { AiDramaSearchHistory } from './search/drama_search_history';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

// Of 词0 to 词21, 词5 comes again with spaces, is trimmed and moves to the front. That makes 22
// different words, so 词0 and 词1 fall out. The empty word and the one of 31 characters are not
// kept.
test('the last twenty words are kept, each once and the newest first; damaged ones are none', async () => {
  const words = Array.from({ length: 22 }, (_, at) => `词${at}`);
  await Promise.all([...words, ' 词5 ', '', '长'.repeat(31)].map(AiDramaSearchHistory.add));
  const kept = await AiDramaSearchHistory.load();
  expect(kept.slice(0, 3)).toEqual(['词5', '词21', '词20']);
  expect(kept).toHaveLength(20);
  await client.restartHost();
  expect(await AiDramaSearchHistory.load()).toEqual(kept);
  // Broken JSON counts as an empty history, and adding still works.
  await LocalStorage.save('ai_drama.search_history.v1', '{"a":');
  expect(await AiDramaSearchHistory.add('雪')).toEqual(['雪']);
});

// A drama keeps one place: saving episode 72 replaces that of 71, which then reads 0. Drama 8 is
// untouched.
test('the second belongs to the episode at which it was left', async () => {
  await Promise.all([DramaPlaces.save(7, 71, 12.9), DramaPlaces.save(8, 81, 30), DramaPlaces.save(7, 72, 5)]);
  const seconds = await Promise.all([
    DramaPlaces.secondOf(7, 71),
    DramaPlaces.secondOf(7, 72),
    DramaPlaces.secondOf(8, 81),
  ]);
  expect(seconds).toEqual([0, 5, 30]);
});
