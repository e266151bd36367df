/** The words of the ranked hub's first view: the player's standing, the queue, and the drive that opens the mode. */
import { TIER_FROM } from '@/account/ranking/rankTiers';
import { registerTexts } from '@/shell/text/texts';

// Registers the words of the hub's home view when loaded, which `hubView.ts` brings about by
// importing it for that effect alone. The keys are shared beyond that view: the card's strip takes
// `rk.pl.done` and `rk.pl.want` from here, and a refused search takes `rk.party.member`. Texts
// with tags inside, such as `rk.hero.left`, are read through `trHtml`. Slot names must match what
// the callers pass: with 3 of 5 runs done, `rk.runs.left` gets `n` 2, `done` 3 and `min` 5.
registerTexts({
  'rk.ended': 'Encerrada',
  'rk.hero.rank': '{n}º no ranking',
  'rk.hero.mine': 'Seu ranque',
  'rk.shieldsTitle': 'Escudos: derrotas que não tiram você deste ranque',
  'rk.shields': { one: '{n} escudo', other: '{n} escudos' },
  'rk.hero.progAria': 'Progresso até o próximo degrau',
  'rk.hero.left': 'Faltam <b>{n} PR</b> para {tier}',
  'rk.hero.chEnd':
    'Challenger alcançado! O prêmio (ouro e itens exclusivos) chega pelo Correio no fim da {end}, mesmo se cair depois.',
  'rk.hero.top': 'Topo do Corvena. Segure a vaga até o fim da temporada!',
  'rk.st.games': 'Partidas',
  'rk.st.wins': 'Vitórias',
  'rk.st.streak': 'Sequência',
  'rk.st.w': '{n}V',
  'rk.st.l': '{n}D',
  'rk.st.best': 'Melhor',
  'rk.out.start': 'Você começa com {n} PR',
  'rk.out.title': 'Entre na sua conta',
  'rk.out.dim': 'O Duelo Ranqueado guarda o seu ranque na conta.',
  'rk.out.login': 'Entrar',

  'rk.prize.k': 'Prêmios da temporada',
  'rk.prize.all': 'Você já pegou todos. Segure o topo!',
  'rk.prize.nextEnd': 'Próximo prêmio · {tier} · fim da {end}',
  'rk.prize.next': 'Próximo prêmio · {tier}',
  'rk.endRw': 'Recompensas da temporada: chegam no fim da {end}.',

  'rk.queue': 'Fila',
  'rk.soonLc': 'em breve',
  'rk.goal': 'Chegada de {km}',
  'rk.fixed': '<b>Ranqueada {word}</b> <span>{n}x{n} · o tamanho é o do seu grupo</span>',
  'rk.sizeAria': 'Tamanho do duelo',
  'rk.soon': 'Em breve',
  'rk.prevText': 'As partidas ranqueadas abrem em breve. Já dá pra conhecer os elos e as recompensas.',
  'rk.search': 'Buscar partida',
  'rk.rulesShort': 'Bateu, a marca fica · melhorias valem · sem bots',
  'rk.block.ban': 'Você está fora do Duelo Ranqueado (decisão da equipe).',
  'rk.block.cool': 'Fila bloqueada por abandono por mais {min} min (até {at}).',
  'rk.block.over': 'Temporada encerrada: os prêmios estão chegando. A próxima começa em breve!',
  'rk.runs.left': {
    one: 'Termine mais {n} corrida (qualquer modo) para liberar: {done} de {min}.',
    other: 'Termine mais {n} corridas (qualquer modo) para liberar: {done} de {min}.',
  },
  'rk.party.leader': 'Grupo de {n}: vocês entram no mesmo time.',
  'rk.party.member': 'Você está num grupo: o líder escolhe e inicia a busca.',

  'rk.pl.k': 'Libere o Duelo Ranqueado',
  'rk.pl.confirmed': 'pilotos confirmados',
  'rk.pl.confirmedAria': 'Pilotos confirmados',
  'rk.pl.done': 'Você confirmou ✓',
  'rk.pl.want': 'Quero jogar',
  'rk.pl.loginConfirm': 'Entrar e confirmar',
  'rk.pl.thanks': 'Valeu! Chama a galera: faltam <b>{n}</b> para liberar.',
  'rk.pl.goal': 'Quando chegar em <b>{n}</b>, o Duelo Ranqueado libera sozinho para todo mundo.',

  'rk.upd.now': 'Atualizar agora',
  'rk.upd.apple': 'Abrir a App Store',
  'rk.upd.play': 'Abrir a Google Play',
  'rk.upd.apk': 'Baixar o app novo',
});
// `points` is bound here from the tier table, so the text follows a change of the threshold and
// the caller passes only `n`. It has a call of its own because the second argument goes with all
// the texts of its call.
registerTexts({ 'rk.hero.chReq': 'Challenger: top {n} com {points}+ PR' }, { points: TIER_FROM.challenger });
