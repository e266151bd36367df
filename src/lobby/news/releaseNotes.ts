/** The release notes, `novidades.json`: where they come from, and which of them this player may be shown. */
import { asRecord, textOr } from '@/base/fields';
import { readText, writeText } from '@/base/storage';
import { luckHidden } from '@/economy/luckGate';
import { settledWithin } from '@/render/warmup/timeLimit';
import { inAppShell, isIosApp, isStoreBuild } from '@/shell/appShell';
import { anyLaunchFlag } from '@/shell/launch/launchSwitches';
import { siteUrl } from '@/shell/siteLinks';
import { activeLang } from '@/shell/text/texts';
import { fetchFresh } from '@/shell/update/freshFile';

interface Wording {
  titulo: string;
  itens: string[];
}

export interface Release extends Wording {
  versao: string;
  /** Shown as it is written. */
  data: string;
  /** The release tells of something that waits for a launch switch. */
  chave: boolean;
  /** An empty title or list falls back to pt-BR. */
  i18n: Record<'en' | 'es', Wording>;
}

export interface ReleaseNotes {
  canal: string;
  /** The newest first. */
  versoes: Release[];
}

export type ReleaseSummary = Wording & Pick<Release, 'versao' | 'data'> & Pick<ReleaseNotes, 'canal'>;

const FILE = 'novidades.json';
const SEEN_KEY = 'corvena.newsSeen';
/** A site that hangs must not hide the app's own copy. */
const PATIENCE_MS = 8000;
const MOST = { releases: 100, items: 60, label: 40, text: 1000 } as const;

/** What a store's build does not offer, and so may not speak of. */
const UNSPOKEN = {
  inStores:
    /pix|r\$|comprar (moedas|diamantes)|pacotes? de (moedas|diamantes)|apoiador|tester|\bapk\b|baixar|instalar|windows|\bpc\b/i,
  onIphone: /android|play store|google play|tela de in[ií]cio/i,
  withoutLuck: /\bgiros?\b|container|galp[aã]o|cubos?\b/i,
} as const;

/** Positive when `a` is the newer. What is no number counts as 0. */
export function compareVersions(a: string, b: string): number {
  const [ours, theirs] = [a, b].map((version) => version.split('.').map((part) => Number.parseInt(part, 10) || 0));
  for (let place = 0; place < Math.max(ours.length, theirs.length); place++) {
    const difference = (ours[place] ?? 0) - (theirs[place] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

/** The version whose notes the player has last opened. */
export const seenVersion = (): string => readText(SEEN_KEY) ?? '';
export const markSeen = ({ versao }: Release): boolean => writeText(SEEN_KEY, versao);

/** An app also asks the site, which knows of releases that came after it was built. */
export async function loadReleaseNotes(): Promise<ReleaseNotes[]> {
  const addresses = inAppShell() ? [siteUrl(FILE), `./${FILE}`] : [`./${FILE}`];
  const copies: (ReleaseNotes | null)[] = addresses.map(() => null);
  const fetches = addresses.map(async (address, place) => {
    copies[place] = readNotes(await fetchFresh(address));
  });
  await settledWithin(Promise.all(fetches), PATIENCE_MS);
  return copies.filter((copy) => copy !== null);
}

export function readNotes(raw: unknown): ReleaseNotes | null {
  const { canal, versoes } = asRecord(raw);
  if (!Array.isArray(versoes)) return null;
  return { canal: textOr(canal, MOST.label, ''), versoes: versoes.slice(0, MOST.releases).map(readRelease) };
}

function readRelease(raw: unknown): Release {
  const { versao, data, chave, i18n } = asRecord(raw);
  const { en, es } = asRecord(i18n);
  return {
    ...readWording(raw),
    versao: textOr(versao, MOST.label, ''),
    data: textOr(data, MOST.label, ''),
    chave: chave !== undefined,
    i18n: { en: readWording(en), es: readWording(es) },
  };
}

function readWording(raw: unknown): Wording {
  const { titulo, itens } = asRecord(raw);
  const items = Array.isArray(itens) ? itens.slice(0, MOST.items) : [];
  return { titulo: textOr(titulo, MOST.text, ''), itens: items.map((item) => textOr(item, MOST.text, '')) };
}

/** The copy that knows the newest release; of two that know the same, the first. */
export function pickReleaseNotes(copies: readonly ReleaseNotes[]): ReleaseNotes | null {
  const newest = ({ versoes }: ReleaseNotes) => versoes.at(0)?.versao ?? '0';
  const [best] = copies
    .map((copy) => ({ ...copy, versoes: copy.versoes.filter(({ chave }) => !chave || anyLaunchFlag()) }))
    .sort((a, b) => compareVersions(newest(b), newest(a)));
  return best ? storeFilter(best) : null;
}

function storeFilter(notes: ReleaseNotes): ReleaseNotes {
  if (!isStoreBuild()) return notes;
  const patterns: RegExp[] = [UNSPOKEN.inStores];
  if (isIosApp()) patterns.push(UNSPOKEN.onIphone);
  if (luckHidden()) patterns.push(UNSPOKEN.withoutLuck);
  const allowed = (item: string) => !patterns.some((pattern) => pattern.test(item));
  const releases = notes.versoes.map((release) => keepItems(release, release.itens.map(allowed)));
  return { ...notes, versoes: releases.filter(({ itens }) => itens.length > 0) };
}

/** The patterns read pt-BR, so a translation follows item by item, or is dropped when it cannot. */
function keepItems(release: Release, keep: readonly boolean[]): Release {
  const kept = ({ titulo, itens }: Wording): Wording => ({
    titulo,
    itens: itens.length === keep.length ? itens.filter((_, place) => keep[place]) : [],
  });
  return { ...release, ...kept(release), i18n: { en: kept(release.i18n.en), es: kept(release.i18n.es) } };
}

export function localiseRelease(release: Release): Wording {
  const lang = activeLang();
  const { titulo, itens } = lang === 'pt-BR' ? release : release.i18n[lang];
  return { titulo: titulo || release.titulo, itens: itens.length === release.itens.length ? itens : release.itens };
}

export async function latestRelease(): Promise<ReleaseSummary | null> {
  const notes = pickReleaseNotes(await loadReleaseNotes());
  const release = notes?.versoes.at(0);
  if (!notes || !release) return null;
  return { canal: notes.canal, versao: release.versao, data: release.data, ...localiseRelease(release) };
}

/** "Beta 1.2.0". */
export function releaseName(canal: string, versao: string): string {
  return `${canal} ${versao}`.trim();
}
