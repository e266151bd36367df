// What the rooms of the meet say to players.
import { defineReasons } from '../../http/reasons';
import { MOST_MISSED } from './meetRules';

export const meetReason = defineReasons(
  {
    'meet.signIn': 'Entre na sua conta para participar.',
    'meet.shut': 'A Quinta Corvena está fechada agora.',
    'meet.full': 'Sala cheia.',
    'meet.noHyper': 'Hiper-carros não entram na Quinta Corvena. Escolha outro carro na garagem e volte.',
    'meet.device': 'Já tem alguém deste aparelho na Quinta Corvena.',
    'meet.missed': 'Você não confirmou a tempo e foi para o fim da fila.',
    'meet.dropped': 'Você não confirmou {missed} vezes e saiu da fila. Entre de novo quando quiser correr.',
  },
  { missed: MOST_MISSED },
);
