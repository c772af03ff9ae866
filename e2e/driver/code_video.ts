import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { create } from 'qrcode';
import { onTestFinished } from 'vitest';

const [width, height] = [320, 240];
const framesASecond = 10;
const moduleSize = 5;

/** The `camera` of `startApp`, before which a code is held until the running test ends. */
export async function cameraBefore(code: string): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-codes-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const camera = join(folder, 'codes.y4m');
  await writeFile(camera, codeVideo([code], 2));
  return camera;
}

/** A video (.y4m) in which each of these codes is held before the camera for so many seconds. */
export function codeVideo(codes: readonly string[], seconds: number): Buffer {
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F${framesASecond}:1 Ip A1:1 C420jpeg\n`);
  const frames = codes.flatMap((code) => Array<Buffer>(framesASecond * seconds).fill(codeFrame(code)));
  return Buffer.concat([header, ...frames]);
}

function codeFrame(code: string): Buffer {
  const { modules } = create(code, { errorCorrectionLevel: 'L' });
  const picture = Buffer.alloc(width * height, 235);
  const [left, top] = [width, height].map((length) => Math.floor((length - modules.size * moduleSize) / 2));
  for (let y = 0; y < modules.size * moduleSize; y += 1) {
    for (let x = 0; x < modules.size * moduleSize; x += 1) {
      if (modules.get(Math.floor(y / moduleSize), Math.floor(x / moduleSize))) {
        picture[((top ?? 0) + y) * width + (left ?? 0) + x] = 16;
      }
    }
  }
  const noColour = Buffer.alloc((width * height) / 2, 128);
  return Buffer.concat([Buffer.from('FRAME\n'), picture, noColour]);
}
