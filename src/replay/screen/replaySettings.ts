/** The replays' part of the settings screen: the way to the list, and how much is kept. */
import type { Game } from '@/core/Game';
import { type ChoiceRow, type Group, ON_OFF, type Option } from '@/settings/rows/rowKinds';
import { registerTexts } from '@/shell/text/texts';
import { LIMITS, pruneReplays, type ReplaySettings, replaySettings, saveReplaySettings } from '../file/replayStore';
import './replayTexts';

// Runs on import. The keys `rpl.title` and `rpl.local` used further down come from replayTexts,
// which is imported above for that effect alone.
registerTexts({
  'rpl.settings': 'Replays',
  'rpl.auto': 'Salvar replay sempre',
  'rpl.autoDesc': 'Guarda sozinho toda partida da Ranqueada e dos duelos (só neste aparelho).',
  'rpl.limit': 'Guardar até',
  'rpl.limitDesc': 'Passando do limite, os mais antigos são apagados (os marcados com estrela ficam).',
  'rpl.space': 'Espaço máximo',
});

/**
 * Lays the changed fields over the current settings, so that saving one row keeps the values of
 * the others.
 */
function change(changes: Partial<ReplaySettings>): void {
  saveReplaySettings({ ...replaySettings(), ...changes });
}

/**
 * The row deals in strings while the settings hold numbers, hence `String` on the way out and
 * `Number` on the way in. The unit goes only into the visible label: a value of 20 becomes the
 * option '20' shown as '20 MB'.
 */
function limitRow(key: keyof typeof LIMITS, label: string, unit = ''): ChoiceRow {
  return {
    kind: 'choice',
    store: 'rpl',
    key,
    label,
    options: LIMITS[key].map((value): Option => [String(value), `${value}${unit}`]),
    get: () => String(replaySettings()[key]),
    set(_, value) {
      // Saved before pruning, which is given no limits of its own. A lower limit thus deletes
      // replays right away, and a failed pruning still leaves the setting changed.
      change({ [key]: Number(value) });
      pruneReplays().catch(() => null);
    },
  };
}

export const REPLAY_GROUP: Group = {
  id: 'rpl-settings',
  title: 'rpl.settings',
  rows: [
    {
      kind: 'action',
      label: 'rpl.title',
      desc: 'rpl.local',
      buttons: [{ id: 'rpl-open', label: 'rpl.title', press: ({ screens }: Game) => screens.replays.ui.open() }],
    },
    {
      kind: 'choice',
      store: 'rpl',
      key: 'auto',
      label: 'rpl.auto',
      desc: 'rpl.autoDesc',
      options: ON_OFF,
      get: () => (replaySettings().auto ? 'on' : 'off'),
      // Any value other than 'on' switches it off.
      set: (_, value) => change({ auto: value === 'on' }),
    },
    { ...limitRow('max', 'rpl.limit'), desc: 'rpl.limitDesc' },
    limitRow('mb', 'rpl.space', ' MB'),
  ],
};
