/** The words of the weekly warehouse: its screen, and its strip in the shop. */
import { localizeBrtPhrases } from '@/shell/text/brasiliaTime';
import { trBrt } from '@/shell/text/serverTexts';
import { registerTexts, type TextKey } from '@/shell/text/texts';
import { GALPAO_OFFERS } from './galpaoState';

/* The screen */
registerTexts({
  'galpao.title': 'Galpão',
  'galpao.back': 'Voltar',
  'galpao.walletAria': 'Seu ouro e seus diamantes',
  'galpao.loading': 'Abrindo o galpão...',
  'galpao.errNet': 'Sem conexão. Tente de novo.',
  'galpao.errH': 'Não deu para abrir agora',
  'galpao.retry': 'Tentar de novo',
  'galpao.loginH': 'Entre para abrir o seu Galpão',
  'galpao.login': 'Entrar na conta',
  'galpao.closedH': 'Galpão fechado',
  'galpao.opensAt': 'Abre na quinta, 00:00 (Brasília)',
  'galpao.timeToOpen': 'Tempo até abrir',
  'galpao.u.d': 'dias',
  'galpao.u.h': 'horas',
  'galpao.u.m': 'min',
  'galpao.u.s': 'seg',
  'galpao.weekFixed': 'Toda semana são {count} ofertas à vista, com {off}% de desconto. Nada é sorteado.',
  'galpao.weekMine':
    'Toda semana são {count} cubos novos, só seus, com {off}% de desconto. Abrir é grátis e o preço aparece antes de pagar.',
  'galpao.closesIn': 'Fecha em {time}',
  'galpao.opensIn': 'Abre em {time}',
  'galpao.closesAt': 'domingo, 23:59 (Brasília)',
  'galpao.offAria': '{off}% de desconto',
  'galpao.gridAria': 'Suas ofertas da semana',
  'galpao.openAll': 'Abrir todos',
  'galpao.openLeft': 'Abrir os {count} que faltam',
  'galpao.free': 'grátis',
});
// These wordings get GALPAO_OFFERS along with their text because subtitleText and loginHtml ask
// for them by key alone and pass no numbers. With `count` 6 and `off` 50, the end of
// 'galpao.subFixed' reads -50%. 'galpao.weekFixed' and 'galpao.weekMine' stand in the group above
// instead, since closedHtml passes them the numbers that the server sent. The two login wordings
// spell out half the price in words, so they hold only while `off` is 50 and need a new text if it
// changes.
registerTexts(
  {
    'galpao.subMine': 'Só suas · -{off}%',
    'galpao.subFixed': 'Ofertas da semana · -{off}%',
    'galpao.loginFixed': 'Toda quinta chegam {count} ofertas à vista, com metade do preço. Nada é sorteado.',
    'galpao.loginMine':
      'Toda quinta chegam {count} ofertas só suas, com metade do preço. Elas ficam guardadas na sua conta.',
  },
  GALPAO_OFFERS,
);

/* An offer */
registerTexts({
  'galpao.cubeAria':
    'Oferta {num} de {total}, num cubo lacrado. Toque para abrir, é grátis e o preço aparece antes de pagar.',
  'galpao.num': 'Nº {num}',
  'galpao.openFree': 'Abrir · grátis',
  'galpao.gone': 'Saiu da loja',
  'galpao.bought': 'Comprado',
  'galpao.owned': 'Você já tem',
  'galpao.priceGoldGems': '{gold} de ouro ou {gems} diamantes',
  'galpao.priceGems': '{gems} diamantes',
  'galpao.kind.item': 'Visual',
  'galpao.kind.trails': 'Rastros',
  'galpao.kind.plate': 'Placa',
  'galpao.kind.laser': 'Visual',
  'galpao.kind.rim': 'Roda',
  'galpao.kind.rims': 'Pacote de rodas',
  'galpao.kind.part': 'Peça',
  'galpao.kind.parts': 'Pacote de peças',
  'galpao.kind.kit': 'Kit Premium',
  'galpao.kind.pack': 'Pacote de pinturas',
  'galpao.kind.cars': 'Pacote de carros',
  'galpao.kind.car': 'Carro avulso',
  'galpao.kind.interior': 'Interior',
  'galpao.kind.interiorpack': 'Interior · pacote',
  'galpao.tier.red': 'Carro exclusivo Rubi',
  'galpao.tier.gold': 'Carro exclusivo Ouro',
  'galpao.tier.hyper': 'Hiper-carro exclusivo',
  'galpao.tier.any': 'Carro exclusivo',
});

/* Its sheet */
registerTexts({
  'galpao.buy': 'Comprar',
  'galpao.pvCar': 'prévia do carro, só para ver',
  'galpao.pvMine': 'prévia no seu carro, só para ver',
  'galpao.forever': 'para sempre na sua conta',
  'galpao.boughtFor': 'Comprado por {price}. Já está na sua garagem.',
  'galpao.ownedNote': 'Você já tem este item. Esta oferta fica só para ver.',
  'galpao.gemsOnly': 'Só com diamantes, como na loja.',
  'galpao.earn': 'Como ganhar ouro e diamantes',
  'galpao.backOffers': 'Voltar às ofertas',
  'galpao.notNow': 'Agora não',
  'galpao.prev': 'Anterior',
  'galpao.next': 'Próximo',
  'galpao.buying': 'Comprando...',
  'galpao.errBuy': 'Não deu certo. Tente de novo.',
  'galpao.item': 'Item',
  'galpao.yours': 'é seu, por {price}',
});

/* Rules and odds */
registerTexts({
  'galpao.seeRules': 'Ver regras',
  'galpao.seeOdds': 'Ver chances e regras',
  'galpao.upTo': 'até {v}',
  'galpao.sure':
    '<b>As chances valem só para a escolha das {slots} ofertas da semana.</b> Abrir é grátis, e comprar entrega exatamente o item que você está vendo, pelo preço mostrado. Não tem sorteio na compra.',
  'galpao.oddsRegular': 'Vagas comuns',
  'galpao.oddsCar': 'Vaga garantida de carro',
  'galpao.oddsHigh': 'Vaga garantida épica ou melhor',
  'galpao.bandsH': 'Raridade = preço na loja',
  'galpao.rFixed2': 'Tudo à vista: o preço aparece antes de você pagar. Nada é sorteado.',
  'galpao.rMine2': 'Revelar é grátis e o preço aparece antes de você pagar.',
});
// The first of the two rules that rulesHtml shows when the server has sent none of its own. It is
// asked for through clockText, which takes a key and no values, so `count` and `off` have to be
// given here: the sentence then speaks of 6 offers at 50%. The opening and closing times are part
// of the sentence, in Brasília time, and asking with plain `tr` would skip the step that puts them
// on the player's clock. The second rules have neither numbers nor times and stand in the group
// above.
registerTexts(
  {
    'galpao.rFixed1':
      'Toda quinta, às 00:00 (Brasília), o Galpão abre com {count} ofertas com {off}% de desconto. Fica aberto até domingo, 23:59.',
    'galpao.rMine1':
      'Toda quinta, às 00:00 (Brasília), o seu Galpão abre com {count} ofertas só suas, com {off}% de desconto. Fica aberto até domingo, 23:59.',
  },
  GALPAO_OFFERS,
);

/* The strip */
registerTexts({
  'galpao.s.errNow': 'Sem conexão agora.',
  'galpao.s.off': 'O Galpão ainda não está disponível.',
  'galpao.s.shutAria': '{count} caixotes fechados. Abre em {time}.',
  'galpao.s.subShut': 'Fechado agora · abre na quinta, 00:00 (Brasília)',
  'galpao.s.enter': 'Entrar',
  'galpao.s.see': 'Ver o Galpão',
  'galpao.s.rowFixed': 'Ofertas da semana',
  'galpao.s.rowMine': 'Seus caixotes da semana',
  'galpao.s.closes': 'Fecha em',
  'galpao.s.opens': 'Abre em',
  'galpao.s.crateAria':
    'Caixote {num} de {total}, lacrado. Toque para abrir: é grátis e o preço aparece antes de pagar.',
  'galpao.s.open': 'Abrir',
  'galpao.s.tapSee': 'Toque para ver.',
  'galpao.s.rMine2': 'Abrir é grátis e o preço aparece antes de você pagar.',
  'galpao.s.oddsRegular': 'Caixotes comuns',
  'galpao.s.oddsCar': 'Caixote com carro garantido',
  'galpao.s.oddsHigh': 'Caixote épico ou melhor garantido',
  'galpao.s.loginOdds': 'Entre na conta para ver a tabela de chances da semana.',
});
// Of the two constants only `count` appears here: 'galpao.s.subFixed' reads "6 ofertas à vista".
// The strip has its own keys under 'galpao.s.' because it says crates where the screen says cubes
// or places. For 'rMine2', 'oddsRegular', 'oddsCar' and 'oddsHigh' the part after the prefix must
// be the same in both sets, since `words` in the odds block builds the key from the place and that
// name. A new list of odds therefore needs a title under each prefix.
registerTexts(
  {
    'galpao.s.subLogin': 'Entre na conta para abrir os seus {count} caixotes da semana',
    'galpao.s.subFixed': '{count} ofertas à vista · nada sorteado',
    'galpao.s.subMine': '{count} caixotes só seus · abrir é grátis e o preço aparece antes de pagar',
  },
  GALPAO_OFFERS,
);

/** A wording that names a time in Brasília, on the player's own clock. */
export function clockText(key: TextKey): string {
  // The wording is looked up first and its times are adapted afterwards, in the finished sentence;
  // rulesHtml treats the server's own rules in the same order. Only a key goes in, so a wording
  // with placeholders has to be registered together with its values, as 'galpao.rFixed1' is. The
  // result is made anew at each call and nothing is kept. Callers use it for the opening time on
  // the closed doors, the closing time beside the clock and the first rule.
  return localizeBrtPhrases(trBrt(key));
}
