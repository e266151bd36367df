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
