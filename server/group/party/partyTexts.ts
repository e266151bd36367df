// What the party service says to players.
import { defineReasons } from '../../http/reasons';

/**
 * The key is what a caller passes to get a text, as with reason('rk.calledOff') in RankedDuel, so
 * a renamed key must change at its callers too. {name} and {min} mark values that differ from case
 * to case, and a translation has to keep them spelled alike. Similar texts differ in whom they
 * address: 'party.already' tells of somebody else who is in the group, 'party.together' counts the
 * reader in as well.
 */
export const partyReason = defineReasons({
  'party.session': 'Sua sessão acabou. Entre de novo na sua conta.',
  'party.suspended': 'Sua conta está suspensa do online. Veja até quando no correio.',
  'party.signIn': 'Entre na sua conta para criar um grupo.',
  'party.gone': 'Esse grupo não existe mais.',
  'party.convoyOver': 'Esse comboio já saiu.',
  'party.noCode': 'Nenhum grupo com esse código. Confira e tente de novo.',
  'party.full': 'O grupo está cheio.',
  'party.notWanted': 'O líder tirou você desse grupo. Só volta quem for chamado de novo.',
  'party.kicked': 'O líder tirou você do grupo.',
  'party.elsewhere': 'Sua conta entrou num grupo em outro aparelho.',
  'party.joined': '{name} entrou no grupo.',
  'party.left': '{name} saiu do grupo.',
  'party.leads': '{name} agora é o líder.',
  'party.notReady': 'Nem todo mundo está pronto.',
  'party.alone': 'Chame alguém para a sala privada.',
  'party.noRoom': 'O líder não conseguiu abrir a sala. Tente de novo.',
  'party.notMember': 'Você não está mais nesse grupo.',
  'party.nobody': 'Ninguém com o apelido {name}.',
  'party.onlyFriendsAsk': 'Só dá para pedir aos amigos. Adicione {name} primeiro.',
  'party.already': '{name} já está no grupo.',
  'party.together': 'Você e {name} já estão no mesmo grupo.',
  'party.offline': '{name} está offline: o convite chega quando ele abrir o jogo.',
  'party.letter': 'Convite para o grupo',
  'party.letterText':
    '{name} chamou você para correr junto. O convite vale por {min} minutos, enquanto o grupo existir.',
});
