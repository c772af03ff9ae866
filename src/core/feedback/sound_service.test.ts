import { afterEach, expect, test } from 'vitest';
import { FakeAudio } from '#/platform/audio/fake_audio';
import { AppLogger } from '../utils/logger';
import { SoundService } from './sound_service';

afterEach(() => AppLogger.init());

test('a sound that fails disturbs nobody, and the next one plays', async () => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const audio = new FakeAudio();
  const sounds = new SoundService(audio);
  audio.failure = new Error('no speaker');
  await sounds.playSent();
  audio.failure = null;
  await sounds.playSent();
  await sounds.playReceived();
  expect(lines).toEqual(['SoundService: failed to play sounds/sent.mp3: Error: no speaker']);
  expect(audio.played).toEqual(['sounds/sent.mp3', 'sounds/received.mp3']);
});
