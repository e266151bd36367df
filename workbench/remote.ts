// How scripts outside the page drive the workbench.

interface OfferedFile {
  name: string;
  base64: string;
}

declare global {
  interface Window {
    workbench: {
      show(scene: string, query: string): Promise<{ report: unknown; reusable: boolean }>;
      takeFiles(): OfferedFile[];
    };
  }
}

export const offeredFiles: OfferedFile[] = [];

/** Hands a file, such as a rendered sound, to `npm run shots`, which writes it beside the picture. */
export function offerFile(name: string, bytes: Uint8Array): void {
  offeredFiles.push({ name, base64: btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')) });
}

/** The same for a picture, as WebP or JPEG by its name's ending. A 3D one must have been drawn in this very moment. */
export function offerPicture(name: string, picture: HTMLCanvasElement, quality: number): void {
  const [, base64] = picture.toDataURL(name.endsWith('.jpg') ? 'image/jpeg' : 'image/webp', quality).split(',');
  offeredFiles.push({ name, base64 });
}

/** And for one that the game itself keeps as a data URL. */
export async function offerStill(name: string, dataUrl: string, quality: number): Promise<void> {
  const image = Object.assign(new Image(), { src: dataUrl });
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: image.width, height: image.height });
  canvas.getContext('2d')?.drawImage(image, 0, 0);
  offerPicture(name, canvas, quality);
}
