/** The words that both season passes share, and those of the classic one. */
import { MILESTONE_RUN } from '@/account/runs/runRules';
import { registerTexts } from '@/shell/text/texts';

// Words in braces are filled in by name, so a renamed placeholder has to change at its callers
// too. Texts with `one` and `other` are chosen by `n`: "Termina em 1 dia", but "Termina em 3
// dias". `{prem}` stands right behind its neighbour without a space, so `passe.hintPrem` and
// `passe.extraPrem` bring their own leading space; trimmed, the words would run together. The
// second pass takes `passe.tabLevels`, `passe.tabMissions`, `passe.hasReward` and `passe.offline`
// from here, so a new wording shows on both screens.
registerTexts({
  'passe.level': 'Nível',
  'passe.levelAria': 'Nível {tier} de {tiers}',
  'passe.seasonN': 'Temporada {n}',
  'passe.ends': { one: 'Termina em {n} dia', other: 'Termina em {n} dias' },
  'passe.seasonOver': 'Temporada encerrada',
  'passe.maxLevel': 'nível máximo',
  'passe.offline': 'Sem conexão com o servidor. Tente de novo.',

  'passe.loginTitle': 'Entre para jogar o Passe',
  'passe.loginSub': 'Diária, missões e recompensas ficam salvas na sua conta',
  'passe.login': 'Entrar',
  'passe.premium': 'Premium',
  'passe.free': 'Grátis',
  'passe.premiumOn': 'Premium ativo',
  'passe.badge': 'PASSE',
  'passe.goldPerLevel': '+{gold} de ouro por nível',
  'passe.unlockPremium': 'Liberar Premium',
  'passe.withGems': 'Com diamantes',
  'passe.pixOrGems': 'Pix ou diamantes',
  'passe.priceOr': '{brl} ou {gems}',

  'passe.tabLevels': 'Níveis',
  'passe.tabMissions': 'Missões',
  'passe.hasReward': 'tem recompensa',

  'passe.item': 'Item',
  'passe.yours': 'Seu',
  'passe.claim': 'Resgatar',
  'passe.playLock': 'Jogando',
  'passe.playLockTitle': 'O ouro libera quando você chegar neste nível jogando',
  'passe.chipPaid': 'O ouro deste nível já veio',
  'passe.chipWait': 'O ouro deste nível libera quando você chegar nele jogando',
  'passe.chipAlso': 'Este nível também dá {gold} de ouro',
  'passe.chipAria': 'mais {gold} de ouro',
  'passe.chipAriaPaid': 'mais {gold} de ouro, já recebido',
  'passe.collectAll': 'Coletar tudo {n}',
  'passe.skipNow': '+{n} níveis agora',
  'passe.trackAria': 'Níveis do passe: arraste para ver todos',
  'passe.plusGold': '+{gold} de ouro',
  'passe.hintGold':
    'Arraste para ver os níveis. Todo nível que você sobe jogando dá {gold}{prem}. Níveis comprados liberam itens e diamantes; o ouro só vem jogando.',
  'passe.hintPrem': ' e, com o Premium, {gold} a mais',
  'passe.hint':
    'Arraste para ver os níveis. Suba de nível correndo, raspando e completando missões. O ouro da trilha grátis libera nos níveis que você alcança jogando.',

  'passe.extraTitle': 'Níveis extras',
  'passe.extraN': 'Nível extra {n}',
  'passe.afterLevel': 'Depois do nível {n}',
  'passe.extraHint': 'Cada {xp} XP jogado a mais vale 1 nível extra: {gold}{prem}. Sem limite na temporada.',
  'passe.extraPrem': ' (com o Premium, cada extra rende {gold})',
  'passe.extraNext': '{into}/{xp} XP para o próximo nível extra',
  'passe.take': 'Pegar {gold}',

  'passe.got': 'Passe: {got}',
  'passe.gold': '{gold} de ouro',
  'passe.gems': '{gems} diamantes',
  'passe.allCollected': 'tudo coletado',
  'passe.extraGot': 'Níveis extras: +{gold} de ouro',
  'passe.claimFail': 'Não foi possível resgatar.',
});

/** The day: its reward and its missions, which the second pass shows as well. */
registerTexts({
  'passe.daily': 'Recompensa diária',
  'passe.day': 'Dia {n}',
  'passe.streak': { one: '{n} dia seguido', other: '{n} dias seguidos' },
  'passe.comeDaily': 'Entre todo dia',
  'passe.loginClaim': 'Entre para resgatar {gold}',
  'passe.claimGold': 'Resgatar {gold}',
  'passe.tomorrow': 'Volte amanhã',
  'passe.dailyKickNew': 'Recompensa diária · entre todo dia',
  'passe.dailyTitle': 'Dia {n}: seu ouro do dia',
  'passe.dailyGold': '+{gold} de ouro da diária',
  'passe.dailyGems': '+{gems} diamantes (7º dia seguido!)',
  'passe.dailyVip': 'VIP: +{gems} diamantes',

  'passe.todayMissions': 'Missões de hoje',
  'passe.renew': 'Renovam à meia-noite',
  'passe.easy': 'Fácil',
  'passe.medium': 'Média',
  'passe.hard': 'Difícil',
  'passe.claimed': 'Resgatada',
  'passe.go': 'Ir',
  'passe.goAria': '{text}. Ir para {label}',
  'passe.missionDone': 'Missão concluída: +{gold} de ouro{all}',
  'passe.missionAll': ' · as 3 do dia: +{gems} diamantes',
});
// Registered apart from the others because `MILESTONE_RUN` is handed over with it: the distance is
// a rule of the runs, and the sentence holds only `{km}` instead of a number of its own. The
// `milestone` of `ProgressState` has `done`, `runs` and `gems`, but no distance. With 3 of 10 runs
// done the line reads "3/10 corridas". It contains `<b>` tags, so it has to go into the page as
// markup; set as plain text, the tags themselves would be seen.
registerTexts(
  { 'passe.milestone': 'Marco de corridas: <b>{done}/{runs}</b> corridas de {km} km+ → <b>+{gems}</b>' },
  MILESTONE_RUN,
);
