import { create } from 'qrcode';

const [width, height] = [320, 240];
const framesASecond = 10;
const moduleSize = 5;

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
