/** The rows that the crash sheet of the open road offers too, in the middle of a race. */
import { numbered } from '@/base/numberedText';
import type { Game } from '@/core/Game';
import { TIER_KM } from '@/hud/distance/counterTiers';
import { choice, ON_OFF } from '../rows/rowKinds';

// biome-ignore format: a row reads better with its options on one line
export const HUD_ROWS = {
  avisos: choice('avisos', 'Avisos na tela', [['normal', 'Normal'], ['discretos', 'Discretos'], ['minimos', 'Mínimos']], {
    desc: 'Discretos deixa os avisos menores. Mínimos mostra só os da polícia.' }),
  detector: choice('detector', 'Detector de radar', ON_OFF, { desc: 'Avisa quando há polícia ou blitz à frente.' }),
  distCounter: choice('distCounter', 'Contador de distância no centro', ON_OFF, {
    desc: numbered('Um hodômetro grande que muda de visual a cada {n} km. Aparece também na tela limpa.', TIER_KM) }),
  distUnit: choice('distUnit', 'Unidade do contador', [['m', 'Metros'], ['km', 'Km']], {
    disabled: ({ settings }) => !settings.distCounter }),
} as const;

const noTags = ({ settings }: Game): boolean => settings.tagShow === 'none';

/** How the names over other players' cars are shown. */
// biome-ignore format: a row reads better with its options on one line
export const NAME_TAG_ROWS = [
  choice('tagShow', 'Mostrar', [['tags', 'Nome e tags'], ['name', 'Só nome'], ['mark', 'Marca'], ['none', 'Nada']]),
  choice('tagWho', 'Quem', [['all', 'Todos'], ['friends', 'Amigos e grupo']], { disabled: noTags }),
  choice('tagDim', 'Transparência quando atrapalha', [['100', 'Desligada'], ['50', '50%'], ['25', '25%'], ['10', '10%']], {
    disabled: (game) => noTags(game) || game.settings.tagShow === 'mark' }),
  choice('tagSize', 'Tamanho do nome', [['small', 'Pequeno'], ['medium', 'Médio'], ['large', 'Grande']], { disabled: noTags }),
  choice('tagDist', 'Distância máxima', [['near', 'Perto'], ['mid', 'Média'], ['far', 'Longe']], { disabled: noTags }),
] as const;
