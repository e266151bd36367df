/** The creators' form at work: it makes a tournament, and keeps the presets that fill it. */
import type { AccountClient } from '@/account/AccountClient';
import { createTournament, tournamentPresets } from '@/account/api/company/tournaments';
import { storedDeviceId } from '@/account/client/deviceId';
import { elById } from '@/base/dom/elements';
import { type TextKey, tr } from '@/shell/text/texts';
import { applyPreset, fieldText, fitForm, paintPresets, readForm } from './tournamentForm';
import type { Tournament, TournamentPreset } from './tournamentRecords';

export class TournamentMaker {
  private presets: readonly TournamentPreset[] = [];

  constructor(
    private readonly account: AccountClient,
    /** Whether the form is still on screen. */
    private readonly isOpen: () => boolean,
    private readonly say: (text: string) => void,
  ) {}

  /** The form has just been drawn. */
  async open(): Promise<void> {
    // The presets already held are painted at once and again after the reply. If the request
    // fails, the earlier ones remain.
    fitForm(this.form);
    paintPresets(this.form, this.presets);
    const reply = await tournamentPresets(this.account, { op: 'list' });
    if (reply.ok) this.presets = reply.list;
    // The player may have left during the wait, and then there is no form to paint.
    if (this.isOpen()) paintPresets(this.form, this.presets);
  }

  /** Another player has signed in. */
  forget(): void {
    this.presets = [];
  }

  onChange({ name, value }: HTMLInputElement): void {
    // The listener covers the whole dialog body, so changes on other pages arrive here too.
    if (!this.isOpen()) return;
    // False for any other field, and undefined for a name without a preset; in both cases the form
    // is only fitted to its new values.
    const preset = name === 'preset' && this.presets.find((each) => each.name === value);
    if (preset) applyPreset(this.form, preset);
    else fitForm(this.form);
  }

  /** When there is none, the form has said why. */
  async create(): Promise<Tournament | null> {
    const tournament = readForm(this.form, storedDeviceId());
    // A private tournament without a password is turned down here, before any request is made.
    if (!tournament.pub && !tournament.pw) {
      this.say(tr('torneio.privPw'));
      return null;
    }
    const reply = await createTournament(this.account, tournament);
    if (reply.ok) return reply.t;
    this.say(reply.error || tr('torneio.createFail'));
    return null;
  }

  async savePreset(): Promise<void> {
    const name = fieldText(this.form, 'presetName').trim();
    if (!name) {
      this.say(tr('torneio.presetName'));
      return;
    }
    // Only these five fields go into a preset, so the password is not kept. A missing pub counts
    // as public.
    const { title, max, pub = true, cfg, car } = readForm(this.form, '');
    const preset = { title, max, pub, cfg, car };
    const reply = await tournamentPresets(this.account, { op: 'save', name, preset });
    this.showPresets(reply, tr('torneio.presetSaved', { name }), 'torneio.saveFail');
  }

  async deletePreset(): Promise<void> {
    const name = fieldText(this.form, 'preset');
    if (!name) return;
    const reply = await tournamentPresets(this.account, { op: 'del', name });
    this.showPresets(reply, tr('torneio.presetDel'), 'torneio.delFail');
  }

  /**
   * Looked up at each use, because the form is drawn anew with its page and a kept reference would
   * go stale.
   */
  private get form(): HTMLFormElement {
    return elById<HTMLFormElement>('tn-form');
  }

  private showPresets(reply: Awaited<ReturnType<typeof tournamentPresets>>, done: string, failKey: TextKey): void {
    // Kept even if the form is gone, so that the next opening starts from the new list. The
    // painting and the message need the form on screen.
    if (reply.ok) this.presets = reply.list;
    if (!this.isOpen()) return;
    paintPresets(this.form, this.presets);
    this.say(reply.ok ? done : reply.error || tr(failKey));
  }
}
