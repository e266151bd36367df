// What the tournaments say to players, on their pages and in their rooms.
import { TOURNAMENT_RULES } from '@/group/tournaments/tournamentRecords';
import { defineReasons } from '../../http/reasons';

export const tournamentReason = defineReasons(
  {
    'tournament.gone': 'Torneio não encontrado.',
    'tournament.creators': 'Só influenciadores criam torneios.',
    'tournament.week': 'Você já criou {max} torneios nesta semana.',
    'tournament.title': 'O nome do torneio precisa ter de {min} a {max} caracteres.',
    'tournament.titleWord': 'Esse nome não é permitido. Escolha outro.',
    'tournament.when': 'Escolha um horário no futuro, em até {days} dias.',
    'tournament.password': 'A senha precisa ter de {min} a {max} caracteres.',
    'tournament.needPassword': 'Torneio privado precisa de senha.',
    'tournament.wrongPassword': 'Senha errada.',
    'tournament.own': 'Você não corre no seu torneio: assiste como espectador.',
    'tournament.closed': 'As inscrições deste torneio acabaram.',
    'tournament.full': 'Torneio lotado.',
    'tournament.device': 'Já tem uma inscrição feita neste aparelho.',
    'tournament.tooLate': 'A sala já abriu: não dá mais para cancelar a inscrição.',
    'tournament.notYours': 'Só quem criou o torneio pode cancelar.',
    'tournament.running': 'Este torneio não pode mais ser cancelado.',
    'tournament.presets': 'Você já tem {max} predefinições. Apague uma antes.',
    'tournament.signIn': 'Entre na sua conta para participar.',
    'tournament.notIn': 'Você não está inscrito neste torneio.',
    'tournament.notOpen': 'A sala deste torneio ainda não abriu.',
    'tournament.over': 'Este torneio já acabou.',
    'tournament.few': 'menos de {drivers} pilotos na sala',
    'tournament.canceled': 'cancelado por quem criou',
    'tournament.again': 'Não deu para salvar o resultado. Esta fase vai ser corrida de novo.',
    'tournament.broken': 'A conexão de todos caiu de uma vez. Esta fase vai ser corrida de novo.',
    'tournament.needFour': 'Precisa de pelo menos {drivers} pilotos na sala.',
    'tournament.prizeTitle': 'Torneio {title}: {place}º lugar',
    'tournament.prizeText': 'Você terminou o torneio em {place}º. Parabéns!',
    'tournament.prizeGold':
      'Você terminou o torneio em {place}º. Com menos de {realField} participantes, o prêmio é em ouro.',
  },
  TOURNAMENT_RULES,
);
