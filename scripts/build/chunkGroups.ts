// How the first download is cut into files. Left alone, the bundler cuts it wherever a lazy screen shares a module
// with it: dozens of small files, each a request and each compressed on its own.
import { join } from 'node:path';
import { normalizePath, type Rolldown } from 'vite';
import { ROOT } from '../projectFiles';
import { PAGE_FILES } from './sitePages';

const GAME_ENTRY = 'src/main.ts';
/** The site's other pages, which must not bring the game along with the little that they share. */
const OTHER_ENTRIES = PAGE_FILES.filter((page) => page !== 'index.html');

function staticallyLoadedBy(entries: readonly string[], graph: Rolldown.ChunkingContext): Set<string> {
  const loaded = new Set(entries.map((entry) => normalizePath(join(ROOT, entry))));
  for (const id of loaded) for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) loaded.add(imported);
  return loaded;
}

export function chunkGroups(): Rolldown.CodeSplittingGroup[] {
  let ofGame: Set<string> | undefined;
  let ofOtherPages: Set<string> | undefined;
  const firstDownload = (id: string, graph: Rolldown.ChunkingContext): string | null => {
    ofGame ??= staticallyLoadedBy([GAME_ENTRY], graph);
    ofOtherPages ??= staticallyLoadedBy(OTHER_ENTRIES, graph);
    if (!ofGame.has(id) || id.endsWith(GAME_ENTRY)) return null;
    return ofOtherPages.has(id) ? 'ground' : 'game';
  };
  return [
    // The 3D library changes far less often than the game, so in a chunk of its own it stays cached between releases.
    { name: 'three', test: /node_modules[\\/]three[\\/]build/, priority: 1 },
    { name: firstDownload, debugName: 'first download', includeDependenciesRecursively: false },
  ];
}
