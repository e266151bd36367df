/** The texts of the online screen and of the results. */
import { registerTexts } from '@/shell/text/texts';
import { PRIVATE_RACE } from '../roomRules';

// The names in braces are filled in by the caller of `tr`, so renaming one here means changing
// each call that passes it. `online.you` begins with a space because `driverRowHtml` sets it
// directly behind the name. The `online.why.` keys are put together in `fineText` from the reason
// a win did not count, so a search for the full key finds no use of them, and a new reason needs a
// text here. `online.busy` has two forms, chosen by `n`.
registerTexts({
  'online.inQueue': '{n}/{size} na fila',
  'online.inRoom': '{n}/{max} na sala',
  'online.enterRoad': 'Entrar na pista',
  'online.enterQueue': 'Entrar na fila',

  'online.count': '{n} de {size} na pista',
  'online.readyOn': 'Confirmado · toque para desfazer',
  'online.readyOff': 'Começar assim mesmo',
  'online.readySolo': 'Confirme para largar sozinho agora',
  'online.readyN': '{ready} de {n} confirmaram · começa quando todos confirmarem',
  'online.searchText': '{mode}. Aguardando pilotos no mesmo modo e quantidade.',
  'online.joining': 'Entrando na pista…',
  'online.connecting': 'Pista livre. Conectando ao servidor…',

  'online.gridAll': 'Todos no grid!',
  'online.found': 'Partida encontrada!',
  'online.foundText': '{mode} · {n} pilotos',
  'online.you': ' (você)',

  'online.privMode': 'Corrida privada · {mode}',
  'online.tagBusy': 'na corrida anterior',
  'online.tagHost': 'anfitrião · começa a corrida',
  'online.tagReady': 'pronto',
  'online.hostReady': '{n} pilotos prontos. Começa quando você tocar em Começar corrida.',
  'online.theHost': 'o anfitrião',
  'online.waitHost': 'Esperando {host} começar a corrida.',
  'online.busy': {
    one: '{n} piloto ainda está na corrida anterior e entra na próxima.',
    other: '{n} pilotos ainda estão na corrida anterior e entra na próxima.',
  },

  'online.result': 'Resultado',
  'online.arrived': 'Chegou!',
  'online.raceOver': 'Fim da corrida',
  'online.youWon': 'Você venceu!',
  'online.won': '{name} venceu!',
  'online.stillOn': 'Ainda na pista',
  'online.arrivedPlace': 'Chegou em {n}º',
  'online.outOfIt': 'Fora da disputa',
  'online.youPlaced': '{mode} · você ficou em {n}º',
  'online.rCrash': 'bateu',
  'online.rBusted': 'preso',
  'online.rLeft': 'saiu',
  'online.onRoad': 'na pista',
  'online.againRanked': 'Ranqueada de novo',
  'online.rankedMode': 'Duelo Ranqueado · {km} km',
  'online.again': 'Jogar de novo',
  'online.againRoom': 'Jogar de novo na sala',
  'online.privNoRank': 'Partidas privadas não contam para o ranking de vitórias.',
  'online.winNo': 'Vitória não contou no ranking desta vez.',
  'online.why.solo': 'Vitória não contou no ranking: precisa de 2 pilotos com conta na largada.',
  'online.why.short': 'Vitória não contou no ranking: a corrida foi curta demais.',
  'online.why.cap': 'Vitória não contou no ranking: teto de vitórias de hoje.',
  'online.why.sameopp': 'Vitória não contou no ranking: muitas vitórias seguidas contra o mesmo piloto hoje.',
});
// Registered apart from the others because its number comes from the room rules: `PRIVATE_RACE`
// goes along as the source of `{leastDrivers}`, so the text follows the rule when that changes.
// The name in braces must stay the same as the one in the rules.
registerTexts(
  {
    'online.hostWait2':
      'Mande o código e a senha para os amigos. Precisa de pelo menos {leastDrivers} pilotos para começar.',
  },
  PRIVATE_RACE,
);
