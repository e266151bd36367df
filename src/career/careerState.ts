/**
 * What the device keeps of the career between visits, for the card of the modes screen: how far the player has come, and a
 * picture of the map around that place. It belongs to one account, and goes with it.
 */
import type { AccountClient } from '@/account/AccountClient';
import { asRecord, numberIn, oneOf, type RawRecord, textOr } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import type { NodeState } from './map/CarreiraMap3d';

const KEYS = { summary: 'corvena.cr.card', picture: 'corvena.cr.shot' } as const;
const STATES: readonly NodeState[] = ['done', 'cur', 'open', 'lock'];
const LIMITS = { name: 60, key: 80, pictureChars: 600_000, nodes: 24, number: 999 } as const;

/** A fase as the roads and the card show it. */
export interface CardNode {
  /** The fase's number in the career, from 1. */
  readonly n: number;
  /** Whether the fase is won, current, open or locked. */
  readonly st: NodeState;
  /** The estrelas won, 0 to 3. */
  readonly e: number;
}

export interface CareerSummary {
  /** The current fase: its id, its number and its name. */
  readonly id: string;
  readonly atual: number;
  readonly nome: string;
  readonly estrelas: number;
  readonly total: number;
  /** The fases around it. */
  readonly win: readonly CardNode[];
}

export interface CareerPicture {
  /** What it shows; it begins with the id of the fase. */
  readonly k: string;
  readonly url: string;
  /** Width by height. */
  readonly a: number;
  /** Where the fases lie in it, as fractions of its size. */
  readonly pts: readonly (CardNode & { readonly x: number; readonly y: number })[];
}

/** The device's key of the player, '' for a guest, and null while the server has not told whose the session is. */
export function careerOwner({ playerKey, hasSession }: AccountClient): string | null {
  return hasSession && !playerKey ? null : playerKey;
}

export class CareerMemory {
  summary = readSummary(readRecord(KEYS.summary));
  picture = readPicture(readRecord(KEYS.picture));
  private owner = textOr(readRecord(KEYS.summary).user, LIMITS.name, '').toLowerCase();

  /** Forgets what belongs to another player, and answers whether the player is another one. */
  follow(owner: string | null): boolean {
    if (owner === null || owner === this.owner) return false;
    this.owner = owner;
    this.summary = null;
    this.picture = null;
    for (const key of Object.values(KEYS)) removeKey(key);
    return true;
  }

  keepSummary(summary: CareerSummary): void {
    this.summary = summary;
    writeJson(KEYS.summary, { ...summary, user: this.owner });
  }

  keepPicture(picture: CareerPicture): void {
    this.picture = picture;
    writeJson(KEYS.picture, picture);
  }
}

function readNodes(sent: unknown): RawRecord[] {
  return Array.isArray(sent) ? sent.slice(0, LIMITS.nodes).map(asRecord) : [];
}

function readNode({ n, st, e }: RawRecord): CardNode {
  return { n: numberIn(n, 1, LIMITS.number, 1), st: oneOf(st, STATES, 'lock'), e: numberIn(e, 0, 3, 0) };
}

function readSummary({ id, atual, nome, estrelas, total, win }: RawRecord): CareerSummary | null {
  if (typeof id !== 'string' || !id) return null;
  const count = (value: unknown) => numberIn(value, 0, LIMITS.number, 0);
  return {
    id: id.slice(0, LIMITS.key),
    atual: numberIn(atual, 1, LIMITS.number, 1),
    nome: textOr(nome, LIMITS.name, ''),
    estrelas: count(estrelas),
    total: count(total),
    win: readNodes(win).map(readNode),
  };
}

function readPicture({ k, url, a, pts }: RawRecord): CareerPicture | null {
  const source = textOr(url, LIMITS.pictureChars, '');
  if (!source.startsWith('data:image/')) return null;
  const share = (value: unknown) => numberIn(value, -1, 2, 0);
  return {
    k: textOr(k, LIMITS.key, ''),
    url: source,
    a: numberIn(a, 0.5, 8, 1),
    pts: readNodes(pts).map((point) => ({ ...readNode(point), x: share(point.x), y: share(point.y) })),
  };
}
