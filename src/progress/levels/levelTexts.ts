/** The words of the account's levels: the lobby's chip, the trail and what is told of a new level. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { registerTexts, type TextKey, trHtml } from '@/shell/text/texts';
import type { NextCar } from './levelCars';

// Some keys are put together where they are used: `nivel.rar.` with the rarity's letter, and
// `nivel.` with "paint" or "neon" as the gift's kind. A search for the full key does not find
// those uses, so renaming one here breaks them. The chip's label joins its parts without adding
// anything between them, which is why `nivel.chip.x2` begins with a comma and `nivel.chip.open`
// with a full stop: "Nível 12, 40% para o 13, 2x XP ligado. Abrir níveis". Texts that hold <b>
// need `trHtml`, as plain `tr` is for words without markup.
registerTexts({
  'nivel.word': 'Nível',
  'nivel.short': 'NV',
  'nivel.lv1': 'Nível {n}',
  'nivel.lvRange': 'Níveis {a} a {b}',
  'nivel.gold': '{n} de ouro',
  'nivel.gems': '{n} diamantes',
  'nivel.paint': 'Pintura {name}',
  'nivel.neon': 'Neon {name}',
  'nivel.avatar': 'Meu boneco',
  'nivel.soon': 'chega em breve',
  'nivel.rar.c': 'Comum',
  'nivel.rar.r': 'Rara',
  'nivel.rar.e': 'Épica',
  'nivel.rar.l': 'Lendária',
  'nivel.rar.m': 'Mítica',

  'nivel.chip.max': 'Nível {n}, o máximo',
  'nivel.chip.pct': 'Nível {n}, {pct}% para o {next}',
  'nivel.chip.x2': ', 2x XP ligado',
  'nivel.chip.open': '. Abrir níveis',

  'nivel.title': 'Níveis',
  'nivel.title2': 'Níveis do piloto',
  'nivel.login': 'Entre na sua conta para subir de nível.',
  'nivel.fail': 'Não deu para abrir agora. Confira a internet e tente de novo.',
  'nivel.maxT': 'Nível máximo',
  'nivel.maxed': 'Você chegou no último nível.',
  'nivel.prog': '{a} de {b} XP para o nível {n}',
  'nivel.left': 'Faltam <b>{n} XP</b>',
  'nivel.leftTo': 'Faltam <b>{n} XP</b> para o nível {next}',
  'nivel.next': 'Próxima recompensa',
  'nivel.secretNext': 'Em segredo. Ninguém do servidor chegou aqui ainda.',
  'nivel.secretT': 'Níveis em segredo',
  'nivel.secret1': '1 recompensa em segredo. Ninguém do servidor chegou aqui ainda.',
  'nivel.secretN': '{n} recompensas em segredo. Ninguém do servidor chegou aqui ainda.',
  'nivel.trail': 'Trilha de recompensas',
  'nivel.oldN': '{n} recompensas recebidas',
  'nivel.you': 'Você · nível {n}',
  'nivel.first': '1º a chegar: {name}',
  'nivel.got': 'Recebido',
  'nivel.locked': 'Trancado',

  'nivel.x2.on': '2x XP ligado · {t}',
  'nivel.x2.saved': '2x XP guardado',
  'nivel.x2.kept1': '1 guardado',
  'nivel.x2.keptN': '{n} guardados',
  'nivel.x2.add': 'Somar {d} de 2x',
  'nivel.x2.act': 'Ativar {d} de 2x',
  'nivel.boostFail': 'Não deu para ativar agora.',

  'nivel.how.t': 'Como ganhar XP',
  'nivel.how.today': 'Hoje: {n} XP',
  'nivel.how.runsT': 'Corridas que valeram',
  'nivel.how.runsS': 'XP vem das corridas que valeram.',
  'nivel.how.kmT': 'Km rodados',
  'nivel.how.kmS': 'Cada km rodado conta.',
  'nivel.how.winsT': 'Vitórias online',
  'nivel.how.winsS': 'Ganhar online também dá XP.',
  'nivel.how.capT': 'Limite do dia',
  'nivel.how.day': 'Hoje: {eff} XP. Depois de {full} no dia, cada corrida rende menos (no máximo {cap} por dia).',
  'nivel.how.secretS':
    'Nível que ninguém do servidor alcançou fica em segredo. Quando alguém chega, a recompensa aparece para todos.',

  'nivel.up.retro': 'Suas corridas de antes já valeram o nível {n}.',
  'nivel.up.range': 'Do nível {a} para o {b}.',
  'nivel.up.new': 'Nível novo.',
  'nivel.up.none': 'Este nível não tem prêmio. O próximo pode ter.',
  'nivel.up.note':
    'Níveis do histórico dão os itens. O ouro e o 2x XP vêm dos níveis que você subir daqui para a frente.',
  'nivel.up.boost': 'Ativar 2x XP agora',
  'nivel.up.open': 'Ver níveis',
  'nivel.up.on': '2x XP ligado',
  'nivel.up.fail': 'Não deu agora',
  'nivel.up.close': 'Continuar',

  'nivel.pc.k': 'Garagem',
  'nivel.pc.new1': 'Novo carro liberado!',
  'nivel.pc.newN': 'Novos carros liberados!',
  'nivel.pc.also': 'E também: {names}',
  'nivel.pc.next': 'Próximo carro: {name} no nível {n}',
  'nivel.pc.nextB': 'Próximo carro: <b>{name}</b> no nível {n}',
  'nivel.pc.use': 'Usar agora',
});

/** Nothing once every car is open, or while cars do not wait for levels. */
export function nextCarHtml(next: NextCar | undefined, wording: TextKey = 'nivel.pc.next'): HtmlValue {
  // Without a next car the result is undefined, which a template can take as it is, so callers
  // need no check of their own. A caller that passes another wording must choose one with {name}
  // and {n}.
  return next && html`<p class="nvl-car">${nextCarText(next, wording)}</p>`;
}

function nextCarText({ name, l }: NextCar, wording: TextKey): Markup {
  // The name goes in as markup of its own, so that a browser's page translation leaves it alone
  // while the words around it can still be translated.
  return trHtml(wording, { name: html`<span translate="no">${name}</span>`, n: l });
}

/** How long a "2x XP" lasts: "2 h", "45 min". Short labels have `toWhole` round the hours. */
export function boostLength(minutes: number, toWhole = (hours: number) => hours): string {
  // From an hour up the length is given in hours: 120 minutes are "2 h", and 90 are "1.5 h", or "1
  // h" when `toWhole` is Math.floor. Below an hour `toWhole` is not used, so 45 minutes stay "45
  // min" and are not floored to zero hours.
  return minutes >= 60 ? `${toWhole(minutes / 60)} h` : `${minutes} min`;
}
