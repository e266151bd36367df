/** The words of the sound tab. */
import type { ColorEntry } from '@/cars/cosmetics/colorTable';
import type { SoundKit } from '@/cars/look/soundKits';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts } from '@/shell/text/texts';

// Registers the tab's Portuguese texts as a side effect of loading, and offers three helpers for
// names that come with the data. Many keys are put together in `somMarkup`, from a slot's word
// with `None`, a kit key with `N`, or a colour key with `Off`. A search for the full key will not
// find those uses, so a new slot or a renamed word needs its whole set of keys here.
registerTexts({
  'gar.som.nav': 'Escolha a peça do som',
  'gar.som.escape': 'Escape',
  'gar.som.escape333': 'Escape 03:33',
  'gar.som.escapeNone': 'O ronco do seu carro',
  'gar.som.escape333s': 'O V8 da estrada das 03:33',
  'gar.som.fx333': 'Efeito 03:33<small>Névoa fria em volta do carro e fumaça no capô</small>',
  'gar.som.k3EcuN': 'ECU 03:33',
  'gar.som.k3FiltroN': 'Filtro 03:33',
  'gar.som.k3TurboN': 'Turbina 03:33',
  'gar.som.k3Ecu': 'Pancadas graves e ocas',
  'gar.som.k3Filtro': 'Respiro baixo e frio',
  'gar.som.k3Turbo': 'Enche grave e lenta',
  'gar.som.ecu': 'Módulo de ECU',
  'gar.som.filtro': 'Filtro de ar',
  'gar.som.turbo': 'Turbina',
  'gar.som.fogo': 'Saída de fogo',
  'gar.som.original': 'Original',
  'gar.som.ecuNone': 'Os estouros de sempre',
  'gar.som.filtroNone': 'O som de sempre',
  'gar.som.turboNone': 'A turbina de sempre',
  'gar.som.fogoNone': 'A chama de sempre',
  'gar.som.lv0': 'Escondido',
  'gar.som.lv1': 'Filtro à mostra',
  'gar.som.lv2': 'Turbo à mostra',
  'gar.som.lv3': 'Turbo gigante',
  'gar.som.buy': 'Comprar',
  'gar.som.equipped': 'Equipado',
  'gar.som.mine': 'Seu',
  'gar.som.free': 'Grátis',
  'gar.som.inShop': 'Na Loja',
  'gar.som.listen': 'Ouvir {name}',
  'gar.som.lockedAria': '{name}, ainda não é sua, toque para ouvir e provar',
  'gar.som.apparent': 'Turbo aparente',
  'gar.som.apparentOn': 'Quanto mais à mostra no capô, mais alto o assobio, o stututu e a válvula.',
  'gar.som.apparentOff': 'Escolha uma turbina da loja para deixar à mostra.',
  'gar.som.note': 'Só som e visual: nenhuma peça muda o desempenho. Os outros pilotos ouvem e veem no online.',
  'gar.som.colorFilter': 'Cor do filtro',
  'gar.som.colorTurbo': 'Cor do turbo',
  'gar.som.colorFilterOff': 'Com o filtro à mostra (Turbo aparente) dá para escolher a cor.',
  'gar.som.colorTurboOff': 'Com o turbo à mostra (Turbo aparente) dá para escolher a cor.',
  'gar.som.stock': 'De fábrica',
});

/**
 * Looked up at each call and not stored, like the two below.
 */
export const kitName = (kit: SoundKit) => dataText(kit.name);
/**
 * The line under the name on a shop part's chip.
 */
export const kitShort = (kit: SoundKit) => dataText(kit.short);
/**
 * Replaces the entry's raw `name` when the swatches are drawn, where it serves as both tooltip and
 * label.
 */
export const kitColorName = ({ name }: ColorEntry) => dataText(name);
