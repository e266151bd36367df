// What the relay says to players.
import { EJECTION_BAN } from '@/cockpit/passengers/passengerAction';
import { RADIO_TURN } from '@/group/radio/radioRecords';
import { PRIVATE_RACE, ROOM_CHAT, ROOM_PASSWORD } from '@/online/roomRules';
import { defineReasons, worded } from '../http/reasons';

/**
 * Each key leads to the Portuguese text that a player reads. The second argument merges the
 * constants of the shared rules, and the names in braces, such as {min} and {max} in
 * `online.badPassword`, refer to them. A text therefore names a limit instead of repeating its
 * number, and follows when the rule changes. A name in braces needs a constant of that name, and
 * as the records are spread into one object, the later of two equal names would win.
 */
const reason = defineReasons(
  {
    'online.elsewhere': 'Sua conta entrou em outro aparelho.',
    'online.suspended': 'Sua conta está suspensa do online. Veja até quando no correio.',
    'online.tooMany': 'Muitas tentativas. Espere um pouco e tente de novo.',
    'online.full': 'Sala cheia.',
    'online.fullButExtra': 'Sala cheia. Apoiadores entram em salas cheias e você pode entrar pelo convite de um amigo.',
    'online.noRoom': 'Sala não encontrada. Confira o código.',
    'online.groupTooBig': 'O grupo não cabe nesta fila.',
    'online.roomGone': 'Essa sala já fechou. Você entrou em outra.',
    'online.needPassword': 'Digite a senha da sala.',
    'online.wrongPassword': 'Senha errada.',
    'online.badPassword': 'A senha precisa ter de {min} a {max} letras ou números.',
    'online.needTwo': 'A corrida precisa de {leastDrivers} pilotos na sala.',
    'online.watchSignIn': 'Entre na sua conta para assistir.',
    'online.watchGone': 'Essa corrida já acabou.',
    'online.watchNo': 'Só amigos podem assistir, e só quando o piloto deixa.',
    'online.watchEnd': 'A corrida acabou.',
    'online.ride.gone': 'Esse carro não está mais na pista.',
    'online.ride.no': 'Esse piloto não deixa você entrar no carro.',
    'online.ride.full': 'O carro está cheio.',
    'online.ride.barred': 'Você foi ejetado desse carro. Dá para voltar em {minutes} min.',
    'online.chat.signIn': 'Entre na sua conta para escrever.',
    'online.chat.terms': 'Aceite os termos de uso para escrever.',
    'online.chat.muted': 'Você está silenciado no chat.',
    'online.chat.drop': 'Esse drop não é seu ou já foi solto.',
    'online.chat.slow': 'Calma: uma mensagem a cada {seconds} segundos.',
    'online.chat.length': 'Escreva de 1 a {letters} caracteres.',
    'online.chat.contact': 'Sem contato, @ ou link.',
    'online.chat.word': 'Tem palavra proibida.',
    'online.radio.signIn': 'Entre na sua conta para falar.',
    'online.radio.terms': 'Aceite os termos de uso para falar.',
    'online.radio.muted': 'Você está silenciado no rádio.',
    'online.radio.long': 'Cada vez dura até {turnSeconds} segundos. Aperte de novo para continuar.',
    'online.live.no': 'Isso é só para a equipe e para quem comanda o evento da sala.',
    'online.live.on': 'Isso já está ligado na sala.',
    'online.live.atOnce': 'Já tem efeito demais ligado. Desligue um antes.',
    'online.live.wait': 'Calma: espere um pouco para soltar de novo.',
    'online.live.signIn': 'Entre na sua conta para juntar diamantes.',
  },
  { ...EJECTION_BAN, ...ROOM_PASSWORD, ...PRIVATE_RACE, ...ROOM_CHAT, ...RADIO_TURN },
);

/**
 * Taken from the parameter of `reason`, so the table above is the only list of keys: a new entry
 * can be used at once, and a misspelt key does not compile. `Gallery`, for one, passes
 * `online.watchEnd` through `saying` and spreads the result into a `wend` frame beside its `t`.
 */
export type OnlineText = Parameters<typeof reason>[0];

/** The `text` of a frame, with the key of its translation. */
export const saying = (key: OnlineText) => worded({ text: reason(key) });
