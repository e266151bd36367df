/** The words of the weekly meet. */
import { registerTexts } from '@/shell/text/texts';
import { MEET_RULES } from '../meetRecords';
import { TRIAL_RULES } from '../meetTrials';

registerTexts({
  'quinta.title': 'Quinta Corvena',
  'quinta.collapse': 'Recolher',
  'quinta.expand': 'Abrir',
  'quinta.close': 'Fechar',
  'quinta.ord': '{n}º',

  'quinta.yourTurn': 'Sua vez!',
  'quinta.yourTurnP': 'Sua vez: {prova}!',
  'quinta.confirmIn': 'Confirme em {secs} s ou você vai para o fim da fila.',
  'quinta.ready': 'Estou pronto',
  'quinta.readyMsg': 'Pronto! Sua bateria já vai largar.',

  'quinta.leaveAsk': 'Sair da sala? Seu tempo desta Quinta Corvena será apagado.',
  'quinta.leaveAsk2': 'Sair da sala da Quinta Corvena?',
  'quinta.errLoad': 'Não deu para carregar a Quinta Corvena.',
  'quinta.errJoin': 'Não deu para entrar.',
  'quinta.needLogin': 'Entre na sua conta para participar.',
  'quinta.noHyper': 'Hiper-carros não entram na Quinta Corvena. Escolha outro carro na garagem e volte.',
  'quinta.joining': 'Entrando na sala…',
  'quinta.dropped': 'Conexão caiu. Voltando para a sala…',

  'quinta.lapOk': 'Volta {k}: {time}',
  'quinta.lapBest': 'sua melhor',
  'quinta.lapNo': 'Volta {k} não valeu',
  'quinta.lapOf': 'Volta {k}/{laps}',
  'quinta.lapLow': 'volta {k}',
  'quinta.bestLapT': 'Melhor: {time}',
  'quinta.lastLap': 'Última volta fechada!',
  'quinta.shiftLate': 'Troca tarde',
  'quinta.shiftOk': 'Troca perfeita!',
  'quinta.shiftEarly': 'Troca cedo',

  'quinta.loading': 'Carregando…',
  'quinta.soon': 'em breve',
  'quinta.badge': 'Selo "Participou da Quinta Corvena" no seu perfil ({count}×)',
  'quinta.notElig':
    'Sua conta ainda não vale prêmio (precisa de {dias} dias e {corridas} corridas), mas você pode correr.',
  'quinta.openNow': 'Aberto agora',
  'quinta.endsIn': 'Termina em {time}',
  'quinta.enterRoom': 'Entrar na sala',
  'quinta.howItWorks': 'Como funciona',
  'quinta.nextThursdays': 'Próximas quintas',
  'quinta.lastPodium': 'Pódio da última quinta',
  'quinta.prizesCheck': 'Prêmios em conferência pela equipe.',
  'quinta.closed': 'Fechado',
  'quinta.every': 'Toda quinta, {@brt:20:00} às {@brt:22:00}',
  'quinta.nextAt': 'Próxima: {day}, no {local}. Abre em {time}',
  'quinta.refresh': 'Atualizar',
  'quinta.rotation': 'Rodízio',

  'quinta.newAcc': 'conta nova',
  'quinta.noTimes': 'Ninguém marcou tempo ainda',
  'quinta.you': 'Você: {v}',
  'quinta.noTimeYet': 'sem tempo ainda',
  'quinta.bestLap': 'Melhor volta',
  'quinta.liveBoard': 'Placar ao vivo',
  'quinta.withTime': '{count} com tempo',
  'quinta.noDrift': 'Ninguém fez drift ainda',
  'quinta.driftTag': 'vale a tag REI DO QUADRADÃO',

  'quinta.posInQ': 'você é o {pos} da fila',
  'quinta.leaveQ': 'Sair da fila',
  'quinta.inQ': '{count} na fila',
  'quinta.switchQ': 'Trocar para esta fila',
  'quinta.raceAgain': 'Correr de novo',
  'quinta.joinQ': 'Entrar na fila',
  'quinta.room': 'Sala {num}',
  'quinta.posQ': '{pos} na fila',
  'quinta.over': 'Acabou',
  'quinta.inPitShort': 'No pit',
  'quinta.onTrack': 'Na pista{hp}: {list}',
  'quinta.calling': 'Chamando: {names}',
  'quinta.oneQ': 'Quem entra vai para o fim da fila. Uma fila por vez.',
  'quinta.youPos': 'Você é o {pos} da fila',
  'quinta.inPitOut': 'Você está no pit, fora da fila.',
  'quinta.queue': 'Fila',
  'quinta.queueOf': 'Fila do {prova}',

  'quinta.resDrift': 'Seu drift: {v}',
  'quinta.resRec': 'seu melhor da noite!',
  'quinta.resPosDrift': '{pos} no drift',
  'quinta.resBestLap': 'Sua melhor volta: {v}',
  'quinta.resTime': 'Seu tempo: {v}',
  'quinta.resPosAll': '{pos} no geral',
  'quinta.resNoDrift': 'Nenhum drift foi guardado nesta bateria. Derrape e segure até os pontos entrarem.',
  'quinta.resNo': 'Não valeu: {why}',

  'quinta.rulesH': 'Regras',
  'quinta.endThanks': 'Acabou! Obrigado por correr.',
  'quinta.podiumCheck': 'O pódio geral é conferido pela equipe antes dos prêmios.',
  'quinta.inPit': '{count} no pit',
  'quinta.camCar': 'Câmera: meu carro',
  'quinta.camYard': 'Câmera: pátio',
  'quinta.detailsClose': 'Fechar fila e regras',
  'quinta.details': 'Fila e regras',
  'quinta.leaveRoom': 'Sair da sala',
  'quinta.canLeave': 'Pode sair: seu tempo já está guardado.',
  'quinta.leaveWarn': 'Sair da sala apaga o seu tempo desta quinta.',
  'quinta.hudPos': 'Fila: você é o {pos}',
  'quinta.driftLive': 'Drift ao vivo',
  'quinta.noTimesHud': 'sem tempos ainda',

  'quinta.why.recusado': 'tempo recusado: mais rápido que o possível',
  'quinta.why.distancia': 'a chegada não bateu com a distância percorrida',
  'quinta.why.crash': 'você bateu',
  'quinta.why.busted': 'você parou',
  'quinta.why.caiu': 'a conexão caiu',
  'quinta.why.wo': 'não largou a tempo',
  'quinta.why.tempo': 'passou do tempo da bateria',
  'quinta.why.left': 'saiu da bateria',
  'quinta.why.end': 'não cruzou a chegada',
  'quinta.why.cofre': 'o servidor não respondeu; tente de novo',
  'quinta.why.finish': 'nenhuma volta foi conferida',
  'quinta.why.other': 'tente de novo',

  'quinta.st.livre': 'Chamando a próxima bateria',
  'quinta.st.chamada': 'Chamando os pilotos',
  'quinta.st.largada': 'Largada',
  'quinta.st.corrida': 'Bateria na pista',
  'quinta.st.resultado': 'Resultado da bateria',
  'quinta.st.fim': 'Fim da Quinta Corvena',

  'quinta.prova.postinho': 'Postinho',
  'quinta.prova.drag': 'Drag',
  'quinta.prova.drift': 'Drift no Quadradão',
  'quinta.prova.kart': 'Kartódromo',
  'quinta.local.postinho': 'Postinho',
  'quinta.local.arena': 'Arena',
  'quinta.local.kartodromo': 'Kartódromo',

  'quinta.rules.queue':
    'Fila de até {sala} na sala. Na sua vez, {pronto} s para tocar em "Estou pronto". Quem entra vai para o fim da fila.',
  'quinta.rules.leave': 'Sair da sala apaga o seu tempo. Se a conexão cair, você tem {volta} min para voltar.',
  'quinta.rules.cars': 'Hiper-carros não entram. Melhorias de Desempenho valem.',
  'quinta.rules.prize':
    'Pódio geral: {premios} 💎, com pelo menos {minimo} jogadores com tempo. Conta com {dias} dias e {corridas} corridas. Todo prêmio é conferido pela equipe antes de ir para o Correio.',
  'quinta.rules.prizeDrag':
    'Pódio geral do drag: {premios} 💎, com pelo menos {minimo} jogadores com tempo. Conta com {dias} dias e {corridas} corridas. Todo prêmio é conferido pela equipe antes de ir para o Correio.',
  'quinta.rules.kart2': 'Os carros não batem entre si. Empate: quem fez primeiro.',
  'quinta.rules.post2': 'Câmbio manual obrigatório. Vale o seu melhor tempo; empate: quem fez primeiro.',
});
registerTexts(
  {
    'quinta.notEligPit':
      'Sua conta ainda não vale prêmio ({dias} dias e {corridas} corridas), mas o tempo aparece no placar.',
  },
  { dias: MEET_RULES.dias, corridas: MEET_RULES.corridas },
);
registerTexts(
  {
    'quinta.rules.drag':
      '<b>Drag:</b> {metres} m, um contra um, câmbio manual obrigatório. Ganha quem acerta as trocas de marcha. Vale o seu melhor tempo; empate: quem fez primeiro.',
  },
  { metres: TRIAL_RULES.drag.goal },
);
registerTexts(
  {
    'quinta.rules.drift':
      '<b>Drift no Quadradão:</b> baterias de {time} com até {cars} carros, pneu de drift colocado sozinho. Dois zerinhos juntos soltam fogos. Sem diamante: o maior drift leva a tag da semana REI DO QUADRADÃO.',
  },
  { cars: TRIAL_RULES.drift.cars },
);
registerTexts(
  {
    'quinta.rules.kart1': 'Time attack: {cars} por vez, {laps} voltas, vale a sua melhor volta. Zebras nas curvas.',
  },
  { cars: TRIAL_RULES.kart.cars, laps: TRIAL_RULES.kart.laps },
);
registerTexts(
  {
    'quinta.rules.post1':
      'Arrancada de {km} km, {cars} carros por vez (um por faixa), sem trânsito. Chegada em frente ao posto.',
  },
  { km: TRIAL_RULES.postinho.goal / 1000, cars: TRIAL_RULES.postinho.cars },
);
