/** The words of a duel's result, and of why it was over. */
import { registerTexts } from '@/shell/text/texts';
import { CRASH_LEAD } from './duelPromises';

// Fills the text table, when the module is loaded, with the Portuguese words for a duel's outcome,
// its side notes and its reason. Names in braces are slots for values given when a text is asked
// for. The `rk.why` keys come in sets: `Me` tells of a win for the player's side and `Them` of a
// loss, while the ending `1` speaks of one rival and `T` of teams. Whoever builds such a key must
// join both parts, so a new reason needs each variant that can occur.
registerTexts({
  'rk.res.checking': 'Resultado sendo conferido…',
  'rk.res.void': 'Partida anulada',
  'rk.res.wo': 'Vitória por W.O.',
  'rk.res.win': 'Vitória',
  'rk.res.left': 'Abandono',
  'rk.res.afk': 'Parado (AFK)',
  'rk.res.cheat': 'Corrida inválida',
  'rk.res.loss': 'Derrota',
  'rk.res.kicker': 'Duelo Ranqueado · {label}',
  'rk.res.tip':
    'Ninguém bate sozinho: quando alguém pisca o farol, os carros da frente saem da frente dele. Se isso aconteceu com você, foi uma batida de outro jogador.',
  'rk.res.promo': 'Subiu para <b>{tier}</b>!',
  'rk.res.promoShields': ' +{n} escudos',
  'rk.res.demo': 'Caiu para {tier}',

  'rk.c.void': 'Duas contas no mesmo aparelho: sem PR e sem prêmio',
  'rk.c.quick': 'Rival fora logo no começo: hoje essas vitórias já não dão PR',
  'rk.c.sq': 'Bônus do time +{n} PR{why}',
  'rk.sq.alive': 'vivo na vitória',
  'rk.sq.group': 'grupo',
  'rk.sq.clan': 'clã',
  'rk.c.standout': 'Destaque: perdeu menos',
  'rk.c.shield': 'Escudo usado',
  'rk.c.strike': 'Advertência',
  'rk.c.first': ' · 1ª vitória do dia',
  'rk.c.winBoard': '+1 no ranking de Vitórias',
  'rk.c.chEnd': 'Challenger: prêmio no fim da {end}',
  'rk.c.reward': 'Prêmio {tier}: {list} (no Correio)',
  'rk.c.items': { one: '{n} item', other: '{n} itens' },
  'rk.why.paceMe1': 'O rival estava lá atrás, abaixo do ritmo mínimo, quando você bateu: vitória na hora.',
  'rk.why.paceMeT': 'O outro time estava lá atrás, abaixo do ritmo mínimo, quando seu time bateu: vitória na hora.',
  'rk.why.markMe1': 'O rival não passou da marca de {d} m a tempo: vence quem foi mais longe.',
  'rk.why.markMeT': 'O outro time não passou da marca de {d} m a tempo: vence quem foi mais longe.',
  'rk.why.markThem1': 'O rival bateu aos {d} m e você não passou da marca a tempo: vence quem foi mais longe.',
  'rk.why.markThemT': 'O outro time bateu aos {d} m e seu time não passou da marca a tempo: vence quem foi mais longe.',
});
// These sentences quote figures from `CRASH_LEAD`, and the second argument goes with the whole
// call, so they are registered apart from the others. `{gap}` touches the next word: its value
// must end with a space of its own, and an empty one still reads well, as in "Você bateu à
// frente".
registerTexts(
  {
    'rk.why.gapMe1': 'Você bateu {gap}à frente: com mais de {metres} m de vantagem, quem bateu vence na hora.',
    'rk.why.gapMeT': 'Seu time bateu {gap}à frente: com mais de {metres} m de vantagem, quem bateu vence na hora.',
    'rk.why.gapThem1':
      'O rival bateu {gap}à frente de você: com mais de {metres} m de vantagem, quem bateu vence na hora.',
    'rk.why.gapThemT':
      'O outro time bateu {gap}à frente de seu time: com mais de {metres} m de vantagem, quem bateu vence na hora.',
    'rk.why.paceThem1':
      'O rival bateu na frente e você estava abaixo do ritmo mínimo (média de {kmh} km/h): quem fica para trás esperando a batida perde na hora.',
    'rk.why.paceThemT':
      'O outro time bateu na frente e seu time estava abaixo do ritmo mínimo (média de {kmh} km/h): quem fica para trás esperando a batida perde na hora.',
  },
  CRASH_LEAD,
);
