/** Three ready-made HUDs. A profile is not stored: it is recognised from the four settings that it sets. */
import type { Game } from '@/core/Game';
import { a11yState, setA11y } from '@/shell/a11y/a11yState';
import type { Settings } from '@/shell/settings/settings';
import { registerTexts } from '@/shell/text/texts';
import type { ChoiceRow } from './rows/rowKinds';

registerTexts({
  'race.hudp.title': 'Perfil do HUD',
  'race.hudp.full': 'Completo',
  'race.hudp.fullDesc':
    'Todos os avisos com texto, meta do ranking, próximo trecho, placas de trecho e o placar do online.',
  'race.hudp.simple': 'Simplificado',
  'race.hudp.simpleDesc':
    'Os avisos grandes do meio da tela (polícia, helicóptero, perseguição, radar, raspão, ranking) viram ícones pequenos com número, na lateral esquerda. Velocímetro, nitro e botões ficam iguais.',
  'race.hudp.min': 'Mínimo',
  'race.hudp.minDesc':
    'Só velocidade, distância, nitro, botões, a polícia muito perto e a chegada. Sem meta do ranking, recorde, trechos, recados e placar da Pista livre; no online, fica só a sua posição (toque nela para ver a lista).',
  'race.hudp.custom': 'Personalizado',
  'race.hudp.customDesc': 'Você ajustou os itens um por um. Escolha um perfil para voltar a ele.',
});

/**
 * The keys that a profile sets in the ordinary settings. The fourth, simpleHud, lives in a11yState
 * and is handled apart. A key added here is required in each profile by the type below, and is
 * then compared and set without further code.
 */
const PROFILE_SETTINGS = ['raceAlerts', 'hudStyle', 'mpBoard'] as const;

interface HudProfile extends Pick<Settings, (typeof PROFILE_SETTINGS)[number]> {
  id: string;
  simpleHud: boolean;
}

/**
 * No two profiles may have the same four values, since the first that fits is taken. 'full' and
 * 'simple' differ in hudStyle alone.
 */
const HUD_PROFILES: readonly HudProfile[] = [
  { id: 'full', raceAlerts: 'all', hudStyle: 'default', simpleHud: false, mpBoard: 'compact' },
  { id: 'simple', raceAlerts: 'all', hudStyle: 'simple', simpleHud: false, mpBoard: 'compact' },
  { id: 'min', raceAlerts: 'min', hudStyle: 'default', simpleHud: true, mpBoard: 'hidden' },
];

/** Null when the player has set the items one by one. */
function hudProfileId({ settings }: Game): string | null {
  // All four must agree. Choosing 'min' and then setting mpBoard to 'compact' fits no profile, so
  // the result is null.
  const fits = (profile: HudProfile): boolean =>
    profile.simpleHud === a11yState.simpleHud && PROFILE_SETTINGS.every((key) => profile[key] === settings[key]);
  return HUD_PROFILES.find(fits)?.id ?? null;
}

function setHudProfile({ settings, commands }: Game, id: string): void {
  const profile = HUD_PROFILES.find((candidate) => candidate.id === id);
  // An unknown id changes nothing.
  if (!profile) return;
  setA11y('simpleHud', profile.simpleHud);
  // Settings that already have the right value are left alone, so applySetting runs only for real
  // changes.
  for (const key of PROFILE_SETTINGS) if (profile[key] !== settings[key]) commands.applySetting(key, profile[key]);
}

export const HUD_PROFILE_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'hud-profile',
  store: 'hud',
  key: 'profile',
  radio: true,
  label: 'race.hudp.title',
  // The tag appears only when no profile fits.
  tag: (game) => (hudProfileId(game) ? '' : 'race.hudp.custom'),
  // 'min' gives race.hudp.minDesc, and null falls back to race.hudp.customDesc. A new profile
  // therefore needs a text under its id and one with Desc added.
  desc: (game) => `race.hudp.${hudProfileId(game) ?? 'custom'}Desc`,
  options: HUD_PROFILES.map(({ id }) => [id, `race.hudp.${id}`]),
  get: hudProfileId,
  set: setHudProfile,
};
