/** The volume of each kind of sound. The middle of a slider is the standard mix, and reads as 100 %. */
import type { Game } from '@/core/Game';
import { VOL_CHANNELS, type VolChannel } from '@/shell/settings/settings';
import { registerTexts } from '@/shell/text/texts';
import { UNITY_MIX } from '@/sound/graph/soundGraph';
import { previewMix } from '@/sound/mixPreviews';
import { action, type SliderRow } from '../rows/rowKinds';

// Builds one slider per sound channel and a button that puts every channel back to the standard
// mix. Both write through `setChannel`, so each change is handed to `applySetting` as a whole new
// `vol` record.
registerTexts({
  'cfg.mix.note': 'A marca do meio é o volume padrão. Solte para ouvir uma amostra.',
  'cfg.mix.reset': 'Voltar tudo ao padrão',
});

/**
 * The spread carries the other channels over. The reset loop calls this once per channel and reads
 * `settings.vol` again each time, so it counts on `applySetting` having stored the channel before.
 */
function setChannel({ settings, commands }: Game, channel: VolChannel, value: number): void {
  commands.applySetting('vol', { ...settings.vol, [channel]: value });
}

export function mixSlider(channel: VolChannel, label: string): SliderRow {
  return {
    kind: 'slider',
    id: `mix-${channel}`,
    label,
    range: [0, 100, 5],
    reads: 100 / UNITY_MIX,
    standard: () => UNITY_MIX,
    disabled: ({ settings }) => !settings.sound,
    get: ({ settings }) => settings.vol[channel],
    set: (game, value) => setChannel(game, channel, value),
    // Runs when the slider is let go, after its value was set, and not at each step of a drag.
    release: ({ audio, settings }) => previewMix(audio, channel, settings.turbo, settings.pops),
  };
}

export const MIX_RESET_ROW = action(
  { desc: 'cfg.mix.note' },
  {
    id: 'btn-mix-reset',
    label: 'cfg.mix.reset',
    press(game) {
      for (const channel of VOL_CHANNELS) setChannel(game, channel, UNITY_MIX);
    },
  },
);
