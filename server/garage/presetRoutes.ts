// An account's saved looks. A look need not be owned to be kept: it is held against the rights when it is used.
import * as v from 'valibot';
import { isRecord } from '@/base/fields';
import { filteredLook } from '@/garage/look/lettering';
import { cleanPresetName, MAX_SAVED_LOOKS, type SavedLook } from '@/garage/presets/savedLooks';
import type { BackEnd } from '../BackEnd';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { lookSwitchesOf } from './lookRights';

/**
 * Holds for every act of the route, but it is the import that needs it, as it carries many looks
 * in one body.
 */
const IMPORT_MAX_BYTES = 512_000;
const UNNAMED = 'Meu carro';

const reason = defineReasons({
  'presets.full': 'Você já tem {max} predefinições. Apague uma para salvar outra.',
  'presets.noRoom': 'Os carros salvos neste aparelho não cabem na sua conta.',
  'presets.gone': 'Essa predefinição não existe mais.',
  'presets.noName': 'Escreva um nome.',
});

const idField = text(32);
/**
 * A look is only checked to be an object here. Its fields are cleaned later by `filteredLook`,
 * which also drops the ones it does not know.
 */
const NAMED_LOOK = { name: text(256), look: v.custom<object>(isRecord) };
const ACTS = v.variant('act', [
  /** One that is overwritten keeps its name, unless there is another. */
  v.object({ act: v.literal('save'), id: v.optional(idField), ...NAMED_LOOK, name: v.optional(NAMED_LOOK.name) }),
  v.object({ act: v.literal('rename'), id: idField, name: NAMED_LOOK.name }),
  v.object({ act: v.literal('delete'), id: idField }),
  v.object({ act: v.literal('import'), presets: v.pipe(v.array(v.object(NAMED_LOOK)), v.maxLength(MAX_SAVED_LOOKS)) }),
]);

type NamedLook = Pick<SavedLook, 'name' | 'look'>;

/** The newest first; one that is overwritten keeps its place. */
function looksOf({ store }: BackEnd, accountId: number): SavedLook[] {
  // The id is cast to text because the page sends it back as a string and `heldLook` compares with
  // `===`. Updates turn it into a number again.
  const rows = store.all<SavedLook & { seller: string | null }>`
    SELECT CAST(id AS TEXT) AS id, name, look, at, (SELECT name FROM accounts WHERE id = seller_id) AS seller
    FROM saved_looks WHERE account_id = ${accountId} ORDER BY saved_looks.id DESC`;
  // `from` is left out altogether, not sent as null, when there is no seller's name to show.
  return rows.map(({ seller, ...look }) => (seller ? { ...look, from: seller } : look));
}

function roomFor(backEnd: BackEnd, accountId: number): number {
  return MAX_SAVED_LOOKS - looksOf(backEnd, accountId).length;
}

/** Throws the refusal when the account can save no further look. */
export function checkRoomForLook(backEnd: BackEnd, accountId: number): void {
  if (roomFor(backEnd, accountId) <= 0) throw refuse(reason('presets.full', { max: MAX_SAVED_LOOKS }), { status: 409 });
}

/** A look that was bought from another player. */
export function saveBoughtLook(backEnd: BackEnd, accountId: number, { name, look }: NamedLook, sellerId: number): void {
  // Neither counts the room nor cleans the look: `checkRoomForLook` has to be asked beforehand by
  // whoever calls this.
  const { store, clock } = backEnd;
  store.insert('saved_looks', { accountId, name, look, at: clock.now(), sellerId });
}

/**
 * A name that cleans to nothing is replaced, so a save does not fail over its name. A rename does,
 * since there the name is all that was sent.
 */
function cleaned(backEnd: BackEnd, sent: { name?: string; look: object }): NamedLook {
  return { name: cleanPresetName(sent.name) || UNNAMED, look: filteredLook(sent.look, lookSwitchesOf(backEnd)) };
}

function heldLook(held: readonly SavedLook[], id: string): SavedLook {
  // Searches only the account's own list, so another player's id is answered just like one that
  // was deleted. The updates in `carryOut` go by id alone and rely on this check.
  const found = held.find((saved) => saved.id === id);
  if (!found) throw refuse(reason('presets.gone'), { status: 404 });
  return found;
}

function isSame(a: NamedLook, b: NamedLook): boolean {
  // Compares the looks as text, so the order of their keys counts. That is why an import is
  // cleaned before it is compared with what is held.
  return a.name === b.name && JSON.stringify(a.look) === JSON.stringify(b.look);
}

function carryOut(backEnd: BackEnd, accountId: number, order: v.InferOutput<typeof ACTS>): void {
  const { store, clock } = backEnd;
  const held = looksOf(backEnd, accountId);
  const add = (look: NamedLook) => store.insert('saved_looks', { accountId, ...look, at: clock.now() });

  if (order.act === 'delete') {
    // The account is part of the condition, which keeps the looks of others out of reach. An id
    // that is already gone is no error, so a repeated delete is harmless.
    store.run`DELETE FROM saved_looks WHERE account_id = ${accountId} AND id = ${order.id}`;
  } else if (order.act === 'rename') {
    const name = cleanPresetName(order.name);
    if (!name) throw refuse(reason('presets.noName'));
    store.update('saved_looks', Number(heldLook(held, order.id).id), { name });
  } else if (order.act === 'import') {
    // A device whose answer was lost sends the same looks again.
    const sent = order.presets.map((preset) => cleaned(backEnd, preset));
    // Compared only with what was held before: two equal looks within one import are both kept.
    const fresh = sent.filter((look) => !held.some((saved) => isSame(saved, look)));
    // Checked before the first insert, so an import goes in whole or not at all.
    if (fresh.length > roomFor(backEnd, accountId)) throw refuse(reason('presets.noRoom'), { status: 409 });
    // The list shows the highest id first, so the last look must go in first. Of 'a' and 'b', 'b'
    // is added and then 'a', and the list reads 'a', 'b' as it was sent.
    for (const look of fresh.reverse()) add(look);
  } else if (order.id) {
    // The old name is put in first and a name in the order replaces it, so a save without one
    // keeps what was there. No room is asked for, as the row is reused.
    const { id, name } = heldLook(held, order.id);
    // What was bought is gone, and its seller has no part in the new look.
    const saved = { ...cleaned(backEnd, { name, ...order }), at: clock.now(), sellerId: null };
    store.update('saved_looks', Number(id), saved);
  } else {
    checkRoomForLook(backEnd, accountId);
    add(cleaned(backEnd, order));
  }
}

function listReply(backEnd: BackEnd, accountId: number) {
  return { presets: looksOf(backEnd, accountId), max: MAX_SAVED_LOOKS };
}

export const presetRoutes = {
  'GET /api/presets': route({ handle: ({ backEnd, account }) => listReply(backEnd, account.id) }),

  'POST /api/presets': route({
    body: ACTS,
    maxBytes: IMPORT_MAX_BYTES,
    handle({ backEnd, account, body }) {
      carryOut(backEnd, account.id, body);
      // Read again after the change, so the page gets the list as it is now stored, with cleaned
      // names and new ids.
      return listReply(backEnd, account.id);
    },
  }),
};
