// The pieces that come out of containers. One lies in the trunk until its player picks a car, and counts on that car
// alone from then on.
import type { InstalledPieces } from '@/cars/owned/lookRights';
import type { TrunkPiece } from '@/cars/owned/ownedItems';
import type { BackEnd } from '../../BackEnd';
import { catalogueEntry } from '../../shop/catalogue';
import { switchOn } from '../../status/switches';

const CATEGORIES = ['rim', 'trail', 'paint', 'plate', 'neon', 'laser'] as const;
const RGB_PAINT = 'paint:rgb';
/** The pieces for the inside of a car begin alike. */
const INTERIOR_CATEGORIES = ['charm', 'horn'] as const;

interface PieceRow {
  id: number;
  item: string;
  source: string;
  at: number;
  car: string | null;
}

/** Null for what never is a piece. */
export function pieceCategory(item: string): string | null {
  if (item === RGB_PAINT) return 'paintrgb';
  return (
    CATEGORIES.find((category) => item.startsWith(`${category}:`)) ??
    INTERIOR_CATEGORIES.find((category) => item.startsWith(`int:${category}:`)) ??
    null
  );
}

export function addPiece({ store, clock }: BackEnd, accountId: number, item: string, source: string): void {
  store.insert('trunk_pieces', { accountId, item, source, at: clock.now() });
}

function rowsOf({ store }: BackEnd, accountId: number): PieceRow[] {
  return store.all`SELECT * FROM trunk_pieces WHERE account_id = ${accountId} ORDER BY id DESC`;
}

export function findPiece({ store }: BackEnd, accountId: number, id: string): PieceRow | undefined {
  return store.get`SELECT * FROM trunk_pieces WHERE account_id = ${accountId} AND id = ${id}`;
}

export function installPiece({ store }: BackEnd, { id }: PieceRow, car: string): void {
  store.update('trunk_pieces', id, { car });
}

/** By model, what is installed on each car. */
export function installedPieces(backEnd: BackEnd, accountId: number): InstalledPieces {
  const installed: Record<string, string[]> = {};
  for (const { item, car } of rowsOf(backEnd, accountId)) {
    if (car) installed[car] = [...(installed[car] ?? []), item];
  }
  return installed;
}

function pieceRecord({ id, item, source, at, car }: PieceRow): TrunkPiece {
  const name = catalogueEntry(item)?.name ?? item;
  return { id: String(id), item, name, cat: pieceCategory(item) ?? '', at, from: source, car: car ?? '' };
}

/** The fields of the user record. Without a `trunk`, the game shows the classic list. */
export function trunkFields(backEnd: BackEnd, accountId: number): { trunk?: TrunkPiece[]; tk?: InstalledPieces } {
  const pieces = rowsOf(backEnd, accountId);
  if (pieces.length === 0 && !switchOn(backEnd, 'containers')) return {};
  return { trunk: pieces.map(pieceRecord), tk: installedPieces(backEnd, accountId) };
}
