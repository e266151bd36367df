// Loads the biomes' modelled parts in Node, whose `fetch` reads no files.
import { readFile } from 'node:fs/promises';
import { loadBiomas3Parts } from '@/road/stretches/biomeModels';

export async function loadBiomeModelsFromDisk(): Promise<void> {
  const { fetch } = globalThis;
  globalThis.fetch = async (url) => new Response(await readFile(new URL(String(url))));
  try {
    await loadBiomas3Parts();
  } finally {
    globalThis.fetch = fetch;
  }
}
