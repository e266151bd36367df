/** The words of the limited events: the lobby's banner and switch, and the panel. */
import { registerTexts } from '@/shell/text/texts';

// The names in braces are filled by whoever asks for the text, so they must match in both places.
// With a = 0, b = 8 and time = "9d 23h", `evento.subMissions` reads "0/8 missões · termina em 9d
// 23h". One prize has a key of its own, `evento.ready1`, because the noun changes with the number.
registerTexts({
  'evento.visual': 'Visual do evento {name}: {st}',
  'evento.on': 'Ligado',
  'evento.off': 'Desligado',
  'evento.visualTitle': '{label}. As missões e os prêmios continuam valendo.',
  'evento.preview': 'PRÉVIA',
  'evento.today': 'Hoje é o dia!',
  'evento.over': 'O evento acabou. Resgate seus prêmios em até {time}',
  'evento.subMissions': '{a}/{b} missões · termina em {time}',
  'evento.subUntil': 'Até {date} · termina em {time}',
  'evento.prizesOf': 'Prêmios do {name}',
  'evento.ready1': '{n} prêmio',
  'evento.readyN': '{n} prêmios',
  'evento.missions': 'Missões',
  'evento.see': 'Ver',
  'evento.soonSub': 'Começa em {time} · dia {date}',
  'evento.soonAria': 'Em breve: {name}. {sub}',
  'evento.soonLong': 'Em breve: {name}',
  'evento.soonToast': '{name} começa dia {date}. Missões e prêmios exclusivos chegam junto!',
});

// The section titles carry a `<small>` tag, so they have to be put in as markup, not as plain
// text. In `evento.range` the bare "a" between the braces is the Portuguese "to" and stays as it
// is.
registerTexts({
  'evento.kicker': 'Evento',
  'evento.close': 'Fechar',
  'evento.range': '{a} a {b} · termina em {time}',
  'evento.ended': 'Acabou · resgate até {time}',
  'evento.adminPreview': 'PRÉVIA do administrador: só este aparelho vê. Prêmios só valem durante o evento de verdade.',
  'evento.secPrizes': 'Prêmios exclusivos <small>só saem neste evento</small>',
  'evento.secMissions': 'Missões <small>contam em qualquer corrida</small>',
  'evento.secOffers': 'Ofertas <small>só até o fim do evento</small>',
  'evento.secPack': 'Pacote do evento',
  'evento.note':
    'Corridas valem para as missões quando o servidor confere o resultado. O tema da pista muda na próxima corrida.',
  'evento.exclusive': 'Item exclusivo',
  'evento.tagName': 'Tag no nome',
  'evento.howMission': 'Missão',
  'evento.howShop': 'Loja · {n} de ouro',
  'evento.yours': 'É seu ✓',
});

// The label of a claim goes from `evento.claim` through `evento.claiming` to `evento.claimed`. The
// toasts hold `<strong>` and need markup too; their visible text for a painted item reads "Pintura
// Abóbora Neon · é seu para sempre (Garagem)".
registerTexts({
  'evento.noMissions': 'Missões e prêmios deste evento chegam em breve.',
  'evento.days': '{a} / {b} dias',
  'evento.claim': 'Resgatar',
  'evento.claiming': 'Resgatando…',
  'evento.claimed': 'Resgatado ✓',
  'evento.loginClaim': 'Entrar para resgatar',
  'evento.loginCount': 'Entre na sua conta para as missões contarem',
  'evento.claimFail': 'Não deu para resgatar agora.',
  'evento.toastGold': '<strong>+{n} de ouro</strong> · prêmio do evento',
  'evento.toastItem': '<strong>{name}</strong> · é seu para sempre (Garagem)',
});

// `evento.shopSubHave` repeats `evento.shopSub` and adds the player's gold as {g}, so a change to
// one belongs in the other.
registerTexts({
  'evento.shopTitle': 'Loja do {name}',
  'evento.shopSub': 'só com ouro · preço fixo · seu para sempre',
  'evento.shopSubHave': 'só com ouro · preço fixo · seu para sempre · você tem {g}',
  'evento.loginBuy': 'Entrar para comprar',
  'evento.buyFail': 'Não deu para comprar agora.',
  'evento.priceWas': 'preço normal',
  'evento.priceNow': 'preço no evento',
  'evento.seeShop': 'Ver na Loja',
});
