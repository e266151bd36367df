/** The words of a search for a duel, and of the moment when it is found. */
import { registerTexts } from '@/shell/text/texts';

// Registers the words for waiting in the queue (`rk.s`) and for the found match (`rk.f`). `rk.s.q`
// has a singular and a plural form: `n` 3 with `T` 2 reads "3 pilotos na fila do 2x2".
registerTexts({
  'rk.s.duel': 'Duelo {n}x{n}',
  'rk.s.connecting': 'Conectando…',
  'rk.s.q': {
    one: '<b>{n}</b> piloto na fila do {T}x{T}',
    other: '<b>{n}</b> pilotos na fila do {T}x{T}',
  },
  'rk.s.est': 'estimativa ~{t}',
  'rk.s.estimating': 'estimando…',
  'rk.s.st0': 'Procurando pilotos do seu nível…',
  'rk.s.st1': 'Ampliando a faixa de PR…',
  'rk.s.st2': 'Abrindo a busca para ranques mais diferentes…',

  'rk.f.kicker': 'Duelo Ranqueado · {T}x{T} · Chegada de {m} m',
  'rk.f.title': 'Partida encontrada!',
  'rk.f.yourTeam': 'Seu time',
  'rk.f.you': 'Você',
  'rk.f.opps': 'Adversários',
  'rk.f.opp': 'Adversário',
  'rk.f.youTag': ' (você)',
  'rk.f.note': 'Melhorias do carro valem · resultado conferido pelo servidor · boa corrida!',
});
