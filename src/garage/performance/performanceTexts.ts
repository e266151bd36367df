/** The words of the tuning tab. */
import type { InductionType, PerfPart, PerfTire } from '@/cars/upgrades/carPerf';
import { INDUCTION_TEXTS, PART_TEXTS, PERF_TIRE_TEXTS } from '@/cars/upgrades/perfTexts';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { MeterGroup } from './performanceScores';
import { LANE_CHANGE_KMH, PERF_STATS, type PerfStat, SPRINT_KMH } from './perfStats';

// Registers the tab's Portuguese texts when the module loads, and turns the ids of meters,
// figures, parts, inductions and tyres into words to show. Some keys are put together from an id
// at run time, so renaming an id means renaming its text here too. The words of parts, inductions
// and tyres come from the shared car tables through `dataText`, and leave here in one common
// shape, `Words`. `signedPercent` in performanceScores also reads a text registered here, which is
// why its test imports this module for its side effect alone.
registerTexts({
  'gar.grp.vel': 'Velocidade',
  'gar.grp.acc': 'Aceleração',
  'gar.grp.accHint': 'arrancada',
  'gar.grp.nitro': 'Nitro',
  'gar.grp.nitroHint': 'quanto dura',
  'gar.grp.ctrl': 'Controle',
  'gar.grp.ctrlHint': 'curvas e freio',
  'gar.hint.topEnd': 'final no nitro',
  'gar.hint.nitro': 'tanque cheio',
  'gar.hint.grip': 'do centro ao máximo',
  'gar.pf.soon': 'Desempenho chega em breve',
  'gar.pf.whyLogin': 'Entre na sua conta para melhorar o carro.',
  'gar.pf.whyLoaned': 'Carro emprestado: corre com o desempenho original. Para melhorar, ele precisa ser seu.',
  'gar.pf.whyLocked': 'Libere este carro para melhorar o desempenho dele.',
  'gar.pf.sumAria': 'Desempenho deste carro',
  'gar.pf.walletAria': 'Seu saldo',
  'gar.pf.level': 'Nível <b>{n}</b><small>/{max}</small>',
  'gar.pf.rule': 'Vale em todo modo, menos no Duelo Ranqueado.',
  'gar.pf.note': 'Só o Desempenho muda como o carro anda. O resto da garagem é visual.',
  'gar.pf.parts': 'Peças',
  'gar.pf.tiresH': 'Pneus',
  'gar.pf.moreNums': 'Ver os números do carro',
  'gar.pf.fine':
    'Nada é sorteado: o preço e o efeito são estes. O Desempenho é de cada carro e não vai junto se você vender o visual no Mercado.',
  'gar.pf.original': 'original',
  'gar.pf.confirm': 'Confirmar',
  'gar.pf.or': 'ou',
  'gar.pf.dealToday': '−{off}% hoje',
  'gar.pf.dealTires': '−{off}% hoje nos pneus',
  'gar.pf.maxed': 'Nível máximo',
  'gar.pf.upgrade': 'Melhorar · nível {n}',
  'gar.pf.lvN': 'Nível {n}',
  'gar.pf.lvStock': 'Original',
  'gar.pf.ofMax': ' de {max}',
  'gar.pf.atLevel': 'No nível {n}',
  'gar.pf.indName': 'Indução · {name}',
  'gar.pf.indAria': 'Tipo de indução',
  'gar.pf.indLevels': 'A força vem com os níveis da peça: no nível 0 só o som muda.',
  'gar.pf.tireAria': 'Tipo de pneu',
  'gar.pf.inUse': 'Em uso',
  'gar.pf.ownFree': 'Seu · trocar é grátis',
  'gar.pf.inUseCar': 'Em uso neste carro',
  'gar.pf.tireStockUse': 'Pneu de fábrica, em uso',
  'gar.pf.use': 'Usar {name}',
  'gar.pf.free': 'grátis',
  'gar.pf.buyInd': 'Comprar indução',
  'gar.pf.buyTire': 'Comprar pneu',
  'gar.pf.with': 'Com {name}',
  'gar.pf.withThe': 'Com o {name}',
  'gar.pf.stage': 'Estágio {n}',
  'gar.pf.stageTitle': 'Estágio {n}: todas as peças no nível {n}',
  'gar.pf.stageOff': '{off}% mais barato que uma por uma',
  'gar.pf.stageSave': 'economiza {v}',
  'gar.pf.earnGold': 'ganhe ouro correndo e nas missões',
  'gar.pf.errSwap': 'Não deu para trocar agora.',
  'gar.pf.errBuy': 'Não deu para comprar agora.',
  'gar.pf.toastPart': '<strong>{part} · nível {n}</strong> instalado no {car}',
  'gar.pf.toastTireBuy': 'Pneu <strong>{name}</strong> instalado no {car}',
  'gar.pf.toastAsp': '<strong>{name}</strong> instalado no {car}',
  'gar.pf.toastStage': '<strong>Estágio {n}</strong> instalado: todas as peças no nível {n}',
  'gar.pf.toastInd': '<strong>{name}</strong> em uso · os níveis da peça continuam',
  'gar.pf.toastTire': 'Pneu <strong>{name}</strong> em uso',
});
// Registered apart from the rest because it comes with a value for {kmh}: the hint takes its speed
// from the constant, not from a number typed into the text.
registerTexts({ 'gar.hint.agility': 'a {kmh} km/h' }, { kmh: LANE_CHANGE_KMH });

/**
 * The Record type makes the compiler ask for a hint when a meter group is added. `vel` shares its
 * hint with the top speed figure.
 */
const GROUP_HINTS: Readonly<Record<MeterGroup, TextKey>> = {
  vel: 'gar.hint.topEnd',
  acc: 'gar.grp.accHint',
  nitro: 'gar.grp.nitroHint',
  ctrl: 'gar.grp.ctrlHint',
};

/**
 * The key is built from the group's id, so a new group needs a text 'gar.grp.' plus that id.
 */
export const groupName = (group: MeterGroup) => tr(`gar.grp.${group}`);
export const groupHint = (group: MeterGroup) => tr(GROUP_HINTS[group]);
export const statName = (stat: PerfStat) => dataText(PERF_STATS[stat].label);

/**
 * Sprint and braking share one pair of speeds, read in opposite directions: with 0 and 100 they
 * would give "0 → 100 km/h" and "100 → 0 km/h".
 */
export function statHint(stat: PerfStat): string {
  const { from, to } = SPRINT_KMH;
  if (stat === 'accel') return `${from} → ${to} km/h`;
  if (stat === 'brake') return `${to} → ${from} km/h`;
  // A figure that is not handled above needs its own 'gar.hint.' text under its id; only `top`
  // goes by another key.
  return tr(stat === 'top' ? 'gar.hint.topEnd' : `gar.hint.${stat}`);
}

/**
 * What something is called, gives and takes, in words ready to show.
 */
export interface Words {
  readonly name: string;
  readonly plus: string;
  /** These two may be empty. */
  readonly minus: string;
  readonly description: string;
}

/**
 * The table's `effect` becomes `plus` and its `drawback` becomes `minus`, so that inductions and
 * tyres can be shown alike.
 */
export function inductionWords(type: InductionType): Words {
  const { name, effect, drawback, description } = INDUCTION_TEXTS[type];
  return {
    name: dataText(name),
    plus: dataText(effect),
    minus: dataText(drawback),
    description: dataText(description),
  };
}

export function tireWords(tire: PerfTire): Words {
  const { name, plus, minus } = PERF_TIRE_TEXTS[tire];
  // Nothing is read from the tyre table for a description, so it is empty for each tyre.
  return { name: dataText(name), plus: dataText(plus), minus: dataText(minus), description: '' };
}

/** The induction part is named after the kind in use. */
export function partWords(part: PerfPart, type: InductionType): Words {
  const { name, effect, description } = PART_TEXTS[part];
  const own = { name: dataText(name), plus: dataText(effect), minus: '', description: dataText(description) };
  if (part !== 'ind') return own;
  const inUse = inductionWords(type);
  // Only the name and the gain follow the induction in use. The description remains the part's
  // own, and `minus` remains empty even if that induction has a drawback.
  return { ...own, name: tr('gar.pf.indName', { name: inUse.name }), plus: inUse.plus };
}
