/**
 * The player's saved looks. They live in the account, and on the device for a guest or while the server is away; what
 * waits on the device stands first in the list, and moves into the account as soon as that can be reached.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf } from '@/account/accountUser';
import { errorOf } from '@/account/client/errorOf';
import { call } from '@/account/client/serverCall';
import { asRecord, isFiniteNumber } from '@/base/fields';
import { readJson, removeKey, writeJson } from '@/base/storage';
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { cleanPresetName, MAX_SAVED_LOOKS, type SavedLook } from './savedLooks';

registerTexts({
  'gar.pre.myCar': 'Meu carro',
  'gar.pre.errSave': 'Não deu para salvar. Tente de novo.',
  'gar.pre.full': 'Você já tem {max} predefinições. Apague uma para salvar outra.',
  'gar.pre.noName': 'Escreva um nome.',
  'gar.pre.errRename': 'Não deu para renomear.',
  'gar.pre.errDelete': 'Não deu para apagar.',
});

const LOCAL_KEY = 'corvena.presets';
const ID_CHANCES = 1_000_000;
const MOVE_AGAIN_MS = 20_000;

function localPresetId(): string {
  return `l${Date.now().toString(36)}${Math.floor(Math.random() * ID_CHANCES).toString(36)}`;
}

function readLooks(entries: unknown): SavedLook[] {
  if (!Array.isArray(entries)) return [];
  return entries.map(asRecord).flatMap(({ id, name, look, at, from }) => {
    if (typeof id !== 'string') return [];
    return {
      id,
      name: cleanPresetName(name) || tr('gar.pre.myCar'),
      look: sanitizeLook(look, lookSwitches()),
      at: isFiniteNumber(at) ? at : 0,
      ...(typeof from === 'string' && { from }),
    };
  });
}

const storedLooks = () => readLooks(readJson(LOCAL_KEY)).slice(0, MAX_SAVED_LOOKS);

/** Every change answers null, or the text of what went wrong. */
export class LookPresetStore {
  onChange = (): void => {};
  /** Whose list it is, and whether the account's has come or is on its way: after a failure the next load asks again. */
  private owner = '';
  private isLoaded = false;
  /** Those on the device, and the account's once they have come. */
  private waiting = storedLooks();
  private held: SavedLook[] | null = null;
  private moveTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly account: AccountClient) {}

  get list(): SavedLook[] {
    return [...this.waiting, ...(this.held ?? [])];
  }

  /** All of the list is the account's. */
  get cloud(): boolean {
    return this.held !== null && this.waiting.length === 0;
  }

  get full(): boolean {
    return this.list.length >= MAX_SAVED_LOOKS;
  }

  /** Brings the list in line with whoever is signed in. */
  async load(force = false): Promise<void> {
    const { playerKey, token } = this.account;
    if (playerKey !== this.owner || playerKey === '') {
      this.install(storedLooks(), null);
      this.isLoaded = false;
    }
    this.owner = playerKey;
    if (playerKey === '' || (this.isLoaded && !force)) return;

    this.isLoaded = true;
    const reply = await call(this.account, 'GET /api/presets');
    if (token !== this.account.token) return;
    if (reply.ok) {
      this.take(reply.presets);
      await this.importLocal();
    } else {
      this.loadLater();
    }
  }

  /** With the next user record, or soon when something waits here. */
  private loadLater(): void {
    this.isLoaded = false;
    clearTimeout(this.moveTimer);
    if (this.waiting.length > 0) this.moveTimer = setTimeout(() => void this.load(), MOVE_AGAIN_MS);
  }

  /** With an id, that look is overwritten. */
  async save(typed: string, look: CarLook, id?: string): Promise<string | null> {
    const name = cleanPresetName(typed) || tr('gar.pre.myCar');
    const saved = { name, look: { ...look }, at: Date.now() };
    if (this.isWaiting(id)) return this.changeLocal(id, saved);
    if (this.held) {
      const { token } = this.account;
      // Another device may have renamed the one that is overwritten.
      const isRenamed = this.list.find((entry) => entry.id === id)?.name !== name;
      const reply = await this.send({ act: 'save', id, name: isRenamed ? name : undefined, look });
      if (!reply.net || id || token !== this.account.token) return errorOf(reply, 'gar.pre.errSave');
    }
    if (this.full) return tr('gar.pre.full', { max: MAX_SAVED_LOOKS });
    this.writeLocal([{ id: localPresetId(), ...saved }, ...this.waiting]);
    if (this.owner) this.loadLater();
    return null;
  }

  async rename(id: string, typed: string): Promise<string | null> {
    const name = cleanPresetName(typed);
    if (!name) return tr('gar.pre.noName');
    if (this.isWaiting(id)) return this.changeLocal(id, { name });
    return errorOf(await this.send({ act: 'rename', id, name }), 'gar.pre.errRename');
  }

  async remove(id: string): Promise<string | null> {
    if (this.isWaiting(id)) return this.writeLocal(this.waiting.filter((entry) => entry.id !== id));
    return errorOf(await this.send({ act: 'delete', id }), 'gar.pre.errDelete');
  }

  private isWaiting(id: string | undefined): boolean {
    return this.waiting.some((entry) => entry.id === id);
  }

  private async importLocal(): Promise<void> {
    const { waiting } = this;
    if (waiting.length === 0) return;
    const presets = waiting.map(({ name, look }) => ({ name, look }));
    const reply = await this.send({ act: 'import', presets });
    if (reply.ok) this.writeLocal(this.waiting.filter((entry) => !waiting.includes(entry)));
    else if (reply.net) this.loadLater();
  }

  private async send(order: BodyOf<'POST /api/presets'>) {
    const { token } = this.account;
    const reply = await call(this.account, 'POST /api/presets', order);
    if (reply.ok && token === this.account.token) this.take(reply.presets);
    // What is refused, another device may have thrown away.
    if (!reply.ok && !reply.net && order.act !== 'import') void this.load(true);
    return reply;
  }

  private take(presets: unknown): void {
    this.install(this.waiting, readLooks(presets));
  }

  private changeLocal(id: string | undefined, changes: Partial<SavedLook>): null {
    return this.writeLocal(this.waiting.map((entry) => (entry.id === id ? { ...entry, ...changes } : entry)));
  }

  private writeLocal(list: SavedLook[]): null {
    if (list.length > 0) writeJson(LOCAL_KEY, list);
    else removeKey(LOCAL_KEY);
    this.install(list, this.held);
    return null;
  }

  private install(waiting: SavedLook[], held: SavedLook[] | null): void {
    this.waiting = waiting;
    this.held = held;
    this.onChange();
  }
}
