/** The words of the merit prizes and of the prize wheel. */
import { registerTexts } from '@/shell/text/texts';
import { MERIT_MONTH } from './spinRecords';
import { DUPLICATE_EXCLUSIVE_GOLD, DUPLICATE_GOLD, NO_CAR_LEFT_GOLD, WHEEL_PITY } from './wheelPrizes';

// Some keys are put together or passed on as data, so a search for their full name misses a use:
// `paintName` turns the item `paint:chrome` into `giro.paint.chrome`, and the `giro.odds` keys are
// named by the rows of `WHEEL_ODDS`. Entries with `one` and `other` are chosen by `n`, which the
// caller has to pass. Those with `<b>` are meant for `trHtml`, as `spinVideo` does with its `plus`
// text. Cones and spins are two words for the same `tickets` of the account, so the merit texts
// and the wheel texts count one balance.
registerTexts({
  'giro.adWatch': 'Assistir vídeo',
  'giro.adNone': 'Sem vídeo disponível agora. Tente de novo em alguns minutos.',
  'giro.gold': '{gold} de ouro',
  'giro.vip': { one: 'VIP por {n} dia', other: 'VIP por {n} dias' },

  // The merit prizes
  'giro.freeSources':
    'Cones só se ganham jogando: 7º dia seguido da diária, as 3 missões do dia (1 por dia), Desafio do dia, convites e ' +
    'Correio. Cones não se compram.',
  'giro.offline': 'Sem conexão. Tente de novo.',
  'giro.loading': 'Carregando os prêmios...',
  'giro.reqAria': 'Mérito pedido',
  'giro.limWeek': '{used} de {max} nesta semana',
  'giro.pick': 'Escolha:',
  'giro.trade': { one: 'Trocar por {n} cone', other: 'Trocar por {n} cones' },
  'giro.missing': { one: 'Falta {n} cone.', other: 'Faltam {n} cones.' },
  'giro.unavailable': 'Indisponível',
  'giro.tradeFail': 'Não deu para trocar agora.',
  'giro.traded': { one: 'Trocado: <b>{what}</b> por {n} cone.', other: 'Trocado: <b>{what}</b> por {n} cones.' },
  'giro.adSkip': 'Pegar cone do vídeo',
  'giro.adSkipDone': 'Cone do vídeo de hoje já pego',
  'giro.adSkipSub': 'Sem anúncios · {n}/{max} por dia',
  'giro.adWatched': 'Vídeo de hoje já visto',
  'giro.adSub': '+1 cone · {n}/{max} por dia',
  'giro.plusCone': '<b>+1 cone!</b>',
  'giro.coneFail': 'Não deu para dar o cone agora.',
  'giro.adPending': 'Vídeo visto! O cone chega em instantes (o Google está confirmando).',
  'giro.adDismissed': 'Fechou antes do fim: o cone só vem assistindo o vídeo inteiro.',

  // The wheel
  'giro.odds.gold': '{least} a {gold} de ouro',
  'giro.odds.trail': 'Um rastro (neon, chama azul, raio...)',
  'giro.odds.plate': 'Placa personalizada',
  'giro.odds.paint': 'Pintura especial',
  'giro.odds.car': 'Carro de um pacote (para sempre)',
  'giro.odds.ruby': 'Carro exclusivo Rubi',
  'giro.odds.goldCar': 'Carro exclusivo Ouro',
  'giro.odds.hyper': 'Hiper-carro exclusivo · o mais forte do jogo (fora do online)',
  'giro.odds.secret': '???',
  'giro.oldVitrine': 'Os carros exclusivos também têm preço fixo, sem sorte, na Vitrine Corvena (Loja).',
  'giro.oldFree':
    'Giros só se ganham jogando: 7º dia da diária, Desafio do dia, convites e Correio. Giros não se compram.',
  'giro.oldIntro': 'Use seus giros grátis para ganhar ouro, VIP, placa, pintura ou um <b>carro raro</b>.',
  'giro.pity': {
    one: 'Carro garantido em no máximo <b>{n}</b> giro',
    other: 'Carro garantido em no máximo <b>{n}</b> giros',
  },
  'giro.have': { one: 'Você tem {n} giro', other: 'Você tem {n} giros' },
  'giro.noSpins': 'Sem giros · ganhe jogando',
  'giro.spinN': 'Girar {n}× · {n} giros',
  'giro.spin1': 'Girar · usar 1 giro',
  'giro.spinning': 'Girando...',
  'giro.spinFail': 'Não deu para girar agora.',
  'giro.plate': 'Placa',
  'giro.paint': 'Pintura',
  'giro.paint.rgb': 'Pintura RGB',
  'giro.paint.chrome': 'Pintura cromada preta',
  'giro.paint.chrome2': 'Pintura cromada espelhada',
  'giro.paint.chameleon': 'Pintura camaleão',
  'giro.paint.matte': 'Preto fosco',
  'giro.trail': 'Rastro',
  'giro.trailTag': 'rastro',
  'giro.trailLabel': 'Rastro {name}',
  'giro.rareCar': 'Carro raro',
  'giro.hyperTag': 'hiper',
  'giro.exclTag': 'exclusivo',
  'giro.exclLabel': '{name} (carro exclusivo)',
  'giro.hyperWin': 'HIPER-CARRO!',
  'giro.exclWin': 'EXCLUSIVO!',
  'giro.youWon': 'Você ganhou <b>{prize}</b>',
  'giro.multiBest': '{n} giros · melhor prêmio: <b>{prize}</b>',
  'giro.multiGold': '{n} giros · <b>+{gold} de ouro</b> no total',
  'giro.chancePer': 'chance por giro',
  'giro.oldAdSoon': 'Vídeo com recompensa',
  'giro.oldAdSoonSub': 'em breve · +1 giro grátis por vídeo',
  'giro.oldAdsDone': 'Vídeos de hoje acabaram',
  'giro.oldAdSub': '+1 giro · {n}/{max} hoje',
  'giro.oldPlus': '<b>+1 giro!</b> Agora é só girar.',
  'giro.oldFail': 'Não deu para dar o giro agora.',
  'giro.oldPending': 'Vídeo visto! O giro chega em instantes (o Google está confirmando).',
  'giro.oldDismissed': 'Fechou antes do fim: o giro só vem assistindo o vídeo inteiro.',
});
// The second argument supplies `{days}` from `MERIT_MONTH`, so callers pass only `used` and `max`:
// 1 and 2 read "1 de 2 nos últimos 30 dias". The property has to keep the name of its placeholder.
// The limit it words is a running window of days, not a calendar month.
registerTexts({ 'giro.limMonth': '{used} de {max} nos últimos {days} dias' }, MERIT_MONTH);
// The amounts come from the constants of `wheelPrizes`, matched to the placeholders by property
// name, so the rules change along with them: a car gives 1000, a trail 200, and the guarantee
// falls on spin 40. Here `{gold}` is the refund for a car of the gold tier, 1500, and not an
// amount won. The spreads share one object, where a repeated name would let the later value
// replace the earlier. Paint and plate are both worded by `{paint}`, which holds only while their
// refunds are equal.
registerTexts(
  {
    'giro.oldDupes':
      'Prêmio que você já tem vira ouro (carro {car}, Rubi {red}, Ouro {gold}, hiper {hyper}, ??? {secret}, rastro ' +
      '{trail}, pintura ou placa {paint}). Garantia: no {pity}º giro sem carro sai um carro de pacote (ou Rubi/Ouro, ' +
      'se já tiver todos); sem nenhum para ganhar, {noCarLeft} de ouro. O Giro nunca dá diamantes.',
  },
  { ...DUPLICATE_GOLD, ...DUPLICATE_EXCLUSIVE_GOLD, pity: WHEEL_PITY, noCarLeft: NO_CAR_LEFT_GOLD },
);
