/** The words of a race and of its end. Those with tags go through `trHtml`; some are pieces and keep their spaces. */
import { registerTexts } from '@/shell/text/texts';

// Importing this module is what registers the texts, since it exports nothing. The keys and the
// names in braces are a contract with the callers: a renamed `{kmh}` or `{name}` would no longer
// meet the value passed for it. An entry that gains its first tag needs its caller moved to
// `trHtml` as well. The spaces at the ends are part of the text: 'Próximo · ' is followed by more
// words and ' · sem ranking' is put after some, so trimming either would glue them together.
registerTexts({
  // The HUD
  'race.go': 'Vai!',
  'race.hud.rec': 'Tela limpa',
  'race.hud.recExit': 'Sair da tela limpa',
  'race.hud.next': 'Próximo · ',
  'race.hud.bust': 'Não fique lento perto dela',
  'race.hud.bustHot': 'Acelere! Não fique lento perto dela',
  'race.hud.phaseReady': 'Atravessar pronto',
  'race.hud.near': 'Raspão!',
  'race.hud.nearCombo': 'Raspão x{n}',
  'race.hud.nearSub': '+ nitro',
  'race.hs.chase': 'Perseguição',
  'race.hs.heat': 'Periculosidade',
  'race.hs.heli': 'Helicóptero',
  'race.lookBack': 'Olhando para trás',
  'race.phased': 'Atravessou',

  // Records
  'race.newRec': 'Novo recorde!',
  'race.newRecSub': 'Continue: cada metro a mais conta',
  'race.best.record': 'Recorde',
  'race.best.practice': 'Treino',
  'race.best.noRank': ' · sem ranking',
  'race.hyperOn': '<strong>Potência hiper ligada</strong> · corrida de treino: não entra no ranking',

  // The road
  'race.zone.draft': 'Vácuo · {name}',
  'race.zone.drafting': 'Pegando vácuo…',
  'race.zone.nolimit': 'Sem limite · nitro infinito',
  'race.zone.touge': 'Touge · nitro infinito',
  'race.zone.rain': 'Chuva · pista molhada',
  'race.zone.shoulderEnd': 'Fim do acostamento',
  'race.hw.n': 'Rodovia {n}',
  'race.hw.qn': 'Quinta Corvena',
  'race.hw.done': '<strong>Rodovia concluída</strong> · nitro cheio',
  'race.draftOf': 'Vácuo de <strong>{name}</strong>',
  'race.rival.coming': '{name} chegando',
  'race.rival.wants': '<strong>{name}</strong> quer correr com você · pegue o vácuo',

  // Police
  'race.cop.backup': 'Reforço!',
  'race.cop.backupSub': 'Mais uma viatura na sua cola',
  'race.cop.bustedAgain': 'Bateu de novo com a polícia colada',
  'race.cop.careful': 'Cuidado!',
  'race.cop.caught': 'A polícia te pegou',
  'race.cop.caughtAt': 'Pego a {kmh} km/h',
  'race.cop.chase': 'Perseguição!',
  'race.cop.chaseRules': 'Bateu uma vez: ela encosta. Duas: preso.',
  'race.cop.escaped': 'Escapou!',
  'race.cop.escapedSub': 'Aguentou a perseguição · + nitro',
  'race.cop.crashed': 'Bateu!',
  'race.cop.lastLife': 'Última vida · fique longe da polícia',
  'race.cop.lives': '{n} vidas · fique longe da polícia',
  'race.cop.lost': 'Despistou!',
  'race.cop.lostSub': 'Sumiu no trânsito · + nitro',
  'race.cop.onYou': 'POLÍCIA COLADA · {s} s sem bater',
  'race.cop.radar': 'Radar!',
  'race.cop.radarCaught': 'Pego a {kmh} km/h: a polícia vem atrás',
  'race.cop.radarExpress': '{kmh} km/h na expressa: a polícia foi chamada',
  'race.cop.rear': 'POLÍCIA · {m} m',
  'race.cop.run': 'Fuja da viatura',
  'race.cop.touched': 'A polícia encostou · {s} s sem bater',

  // Roadblock
  'race.blitz.ahead': '<strong>Blitz à frente!</strong> Passe pelo cavalete: sem polícia no treino, ninguém vem atrás',
  'race.blitz.noCops': 'Sem polícia no treino: ninguém vem atrás',
  'race.blitz.broke': 'Furou a blitz!',
  'race.blitz.brokeBlock': 'Furou o bloqueio!',
  'race.blitz.onTail': 'A polícia está na sua cola',
  'race.blitz.skimmed': 'Passou raspando pelo cavalete',

  // Helicopter
  'race.heli.come': 'Helicóptero!',
  'race.heli.comeSub': 'Entre num túnel para despistar',
  'race.heli.gaveUp': '<strong>Helicóptero</strong> desistiu de você',
  'race.heli.inbound': 'Helicóptero a caminho',
  'race.heli.lost': 'Despistou o helicóptero!',
  'race.heli.lostSub': 'O túnel cortou a visão dele · + nitro',

  // Lights and controls
  'race.lights.laser': '<strong>Só o laser</strong> · faróis apagados',
  'race.lights.night': '<strong>Furtivo</strong> · a polícia só te nota de perto',
  'race.lights.on': 'Faróis acesos',
  'race.headColor': 'Farol <strong>{name}</strong> · toque 2x para trocar',
  'race.threeFingers':
    '<strong>Os 3 dedos soltaram juntos</strong> · o gesto de print com 3 dedos do celular pode estar ligado: desligue nas configurações do aparelho',

  // The end of a run
  'race.go.crash': 'Batida',
  'race.go.over': 'Fim da corrida',
  'race.go.busted': 'Preso!',
  'race.go.speedCrash': 'Velocidade na batida',
  'race.go.speedBust': 'Velocidade na abordagem',
  'race.end.close': 'Quase! Faltaram <b>{m} m</b> para o seu recorde',
  'race.end.retrySimple': 'Correr de novo',
  'race.end.retry': 'Tentar novamente',
  'race.end.retryDaily': 'Desafio de novo',
  'race.res.hyper': 'Potência hiper · corrida de treino, não entra no ranking',
  'race.res.phantom': '??? · esta corrida não entra no ranking',
});
