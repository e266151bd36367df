/**
 * The player's saved looks. They live in the account, and on the device for a guest or while the server is away; what
 * the device holds moves into the account as soon as that can be reached.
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
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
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

const localLooks = () => readLooks(readJson(LOCAL_KEY)).slice(0, MAX_SAVED_LOOKS);

/** Every change answers null, or the text of what went wrong. */
export class LookPresetStore {
  list = localLooks();
  /** The list is the account's. */
  cloud = false;
  onChange = (): void => {};
  /** Whose list it is, and whether the account's has come or is on its way: after a failure the next load asks again. */
  private owner = '';
  private isLoaded = false;

  constructor(private readonly account: AccountClient) {}

  get full(): boolean {
    return this.list.length >= MAX_SAVED_LOOKS;
  }

  /** Brings the list in line with whoever is signed in. */
  async load(force = false): Promise<void> {
    const { playerKey, token } = this.account;
    if (playerKey !== this.owner || playerKey === '') {
      this.install(localLooks(), false);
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
      this.isLoaded = false;
    }
  }

  /** With an id, that look is overwritten. */
  async save(typed: string, look: CarLook, id?: string): Promise<string | null> {
    const name = cleanPresetName(typed) || tr('gar.pre.myCar');
    if (this.cloud) return this.send({ act: 'save', id, name, look }, 'gar.pre.errSave');

    const saved = { name, look: { ...look }, at: Date.now() };
    if (this.list.some((entry) => entry.id === id)) return this.changeLocal(id, saved);
    if (this.full) return tr('gar.pre.full', { max: MAX_SAVED_LOOKS });
    return this.writeLocal([{ id: localPresetId(), ...saved }, ...this.list]);
  }

  async rename(id: string, typed: string): Promise<string | null> {
    const name = cleanPresetName(typed);
    if (!name) return tr('gar.pre.noName');
    return this.cloud ? this.send({ act: 'rename', id, name }, 'gar.pre.errRename') : this.changeLocal(id, { name });
  }

  async remove(id: string): Promise<string | null> {
    if (this.cloud) return this.send({ act: 'delete', id }, 'gar.pre.errDelete');
    return this.writeLocal(this.list.filter((entry) => entry.id !== id));
  }

  private async importLocal(): Promise<void> {
    const presets = localLooks().map(({ name, look }) => ({ name, look }));
    if (presets.length === 0) return;
    const { token } = this.account;
    const reply = await call(this.account, 'POST /api/presets', { act: 'import', presets });
    if (reply.ok) removeKey(LOCAL_KEY);
    if (token !== this.account.token) return;
    if (reply.ok) this.take(reply.presets);
    else if (reply.net) this.isLoaded = false;
  }

  private async send(order: BodyOf<'POST /api/presets'>, failureKey: TextKey): Promise<string | null> {
    const { token } = this.account;
    const reply = await call(this.account, 'POST /api/presets', order);
    if (reply.ok && token === this.account.token) this.take(reply.presets);
    return errorOf(reply, failureKey);
  }

  private take(presets: unknown): void {
    this.install(readLooks(presets), true);
  }

  private changeLocal(id: string | undefined, changes: Partial<SavedLook>): null {
    return this.writeLocal(this.list.map((entry) => (entry.id === id ? { ...entry, ...changes } : entry)));
  }

  private writeLocal(list: SavedLook[]): null {
    if (list.length > 0) writeJson(LOCAL_KEY, list);
    else removeKey(LOCAL_KEY);
    this.install(list, false);
    return null;
  }

  private install(list: SavedLook[], cloud: boolean): void {
    this.list = list;
    this.cloud = cloud;
    this.onChange();
  }
}
