// How the download is cut into files. Left alone, the bundler cuts it wherever two screens share a module: dozens of
// small files, each a request and each compressed on its own.
import { join } from 'node:path';
import { normalizePath, type Rolldown } from 'vite';
import { ROOT } from '../projectFiles';
import { PAGE_FILES } from './sitePages';

const GAME_ENTRY = 'src/main.ts';
/** The site's other pages, which must not bring the game along with the little that they share. */
const OTHER_ENTRIES = PAGE_FILES.filter((page) => page !== 'index.html');
/** A newcomer needs the first of them at once. The menu fetches the others while it idles, on every connection. */
const LOBBY_SCREENS = [
  'garage/starter/StarterUi',
  'account/screen/AccountUi',
  'economy/earn/EarnUi',
  'economy/mail/MailUi',
  'economy/spin/SpinUi',
  'garage/presets/PresetsUi',
  'group/ranked/lobby/RankedLobby',
  'lobby/feed/LiveFeed',
  'lobby/gift/GiftOffer',
  'progress/events/EventsUi',
  'progress/roadmap/RoadmapUi',
  'shop/ShopUi',
  'social/community/CommunityUi',
  'social/profile/ProfileUi',
];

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
  let ofScreens: Set<string>[] | undefined;
  /** What several screens share, and the style sheets of all, which are much alike. */
  const lobbyPieces = (id: string, graph: Rolldown.ChunkingContext): string | null => {
    ofScreens ??= LOBBY_SCREENS.map((screen) => staticallyLoadedBy([`src/${screen}.ts`], graph));
    const users = ofScreens.filter((modules) => modules.has(id));
    if (users.length < (id.endsWith('.css') ? 1 : 2)) return null;
    return users[0] === ofScreens[0] ? 'starter' : 'lobby';
  };
  return [
    // The 3D library changes far less often than the game, so in a chunk of its own it stays cached between releases.
    { name: 'three', test: /node_modules[\\/]three[\\/]build/, priority: 1 },
    { name: firstDownload, debugName: 'first download', includeDependenciesRecursively: false },
    { name: lobbyPieces, debugName: 'lobby', includeDependenciesRecursively: false },
  ];
}
