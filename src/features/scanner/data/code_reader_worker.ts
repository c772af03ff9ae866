import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
// From our own address: by itself the library would fetch it from a stranger's server.
import programAddress from 'zxing-wasm/reader/zxing_reader.wasm?url';
import type { CodeReaderAnswer } from './code_reader';

/** A larger picture is read in this size; a phone's whole photo would take 200 MB. */
const longestSide = 4096;

prepareZXingModule({ overrides: { locateFile: () => programAddress }, fireImmediately: true });

addEventListener('message', ({ data: [picture, port] }: MessageEvent<[ImageBitmap, MessagePort]>) => {
  const send = (answer: CodeReaderAnswer) => port.postMessage(answer);
  readFirstCode(picture).then(
    (text) => send({ text }),
    (error) => send({ error: String(error) }),
  );
});

async function readFirstCode(picture: ImageBitmap): Promise<string | null> {
  const [code] = await readBarcodes(pixelsOf(picture), { maxNumberOfSymbols: 1, textMode: 'Plain' });
  return code?.text || null;
}

function pixelsOf(picture: ImageBitmap): ImageData {
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height));
  const [width, height] = [Math.round(picture.width * scale), Math.round(picture.height * scale)];
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!context) {
    throw new Error('The browser gives no canvas to read a picture with');
  }
  context.drawImage(picture, 0, 0, width, height);
  picture.close();
  return context.getImageData(0, 0, width, height);
}
