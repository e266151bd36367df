// How the download is cut into files. Left alone, the bundler cuts it wherever two screens share a module: dozens of
// small files, each a request and each compressed on its own.
import { join } from 'node:path';
import { normalizePath, type Rolldown } from 'vite';
import { ROOT } from '../projectFiles';
import { PAGE_FILES } from './sitePages';

const GAME_ENTRY = 'src/main.ts';
/** The site's other pages, which must not bring the game along with the little that they share. */
const OTHER_ENTRIES = PAGE_FILES.filter((page) => page !== 'index.html');
/**
 * Screens that are always fetched together make one file: they are much alike, and compress better so. What several files
 * need is in the first. A newcomer needs the starter at once. The menu fetches the others while it idles, on every
 * connection but for the shop, which waits while data is saved.
 */
const SCREEN_FILES = {
  starter: ['coach/starter/StarterUi'],
  lobby: [
    'account/screen/AccountUi',
    'economy/earn/EarnUi',
    'economy/spin/SpinUi',
    'garage/presets/PresetsUi',
    'group/ranked/lobby/RankedLobby',
    'lobby/feed/LiveFeed',
    'lobby/gift/GiftOffer',
    'progress/events/EventsUi',
    'progress/roadmap/RoadmapUi',
    'social/community/CommunityUi',
    'social/mail/MailUi',
    'social/profile/ProfileUi',
  ],
  shop: ['shop/ShopUi'],
} as const;

function staticallyLoadedBy(entries: readonly string[], graph: Rolldown.ChunkingContext): Set<string> {
  const loaded = new Set(entries.map((entry) => normalizePath(join(ROOT, entry))));
  const lost = [...loaded].find((id) => !graph.getModuleInfo(id));
  if (lost) throw new Error(`The list of files that are downloaded together names ${lost}, which is gone.`);
  for (const id of loaded) for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) loaded.add(imported);
  return loaded;
}

export function chunkGroups(): Rolldown.CodeSplittingGroup[] {
  let ofGame: Set<string> | undefined;
  let ofOtherPages: Set<string> | undefined;
  const isOfOtherPages = (id: string, graph: Rolldown.ChunkingContext): boolean => {
    ofOtherPages ??= staticallyLoadedBy(OTHER_ENTRIES, graph);
    return ofOtherPages.has(id);
  };
  const firstDownload = (id: string, graph: Rolldown.ChunkingContext): string | null => {
    ofGame ??= staticallyLoadedBy([GAME_ENTRY], graph);
    if (!ofGame.has(id) || id.endsWith(GAME_ENTRY)) return null;
    return isOfOtherPages(id, graph) ? 'ground' : 'game';
  };
  let ofScreens: [file: string, modules: Set<string>][] | undefined;
  const screenFile = (id: string, graph: Rolldown.ChunkingContext): string | null => {
    ofScreens ??= Object.entries(SCREEN_FILES).map(([file, screens]) => [
      file,
      staticallyLoadedBy(
        screens.map((screen) => `src/${screen}.ts`),
        graph,
      ),
    ]);
    const file = ofScreens.find(([, modules]) => modules.has(id))?.[0] ?? null;
    // Or a page would load all of that file for the little that it needs, and the game with it.
    return file && isOfOtherPages(id, graph) ? 'shared' : file;
  };
  return [
    // The 3D library changes far less often than the game, so in a chunk of its own it stays cached between releases.
    { name: 'three', test: /node_modules[\\/]three[\\/]build/, priority: 1 },
    { name: firstDownload, debugName: 'first download', includeDependenciesRecursively: false },
    { name: screenFile, debugName: 'screens', includeDependenciesRecursively: false },
  ];
}
