/** The words of the race tips and the lobby's bubbles. Those of the two guides load with the guides. */
import { registerTexts } from '@/shell/text/texts';
import { POLICE_TUNING } from '@/track/tuning';

/**
 * Registers the Portuguese words of the race tips and the lobby's bubbles as a side effect of
 * loading, so it has to be loaded before a tip is looked up. Each name in the union has a text
 * under 'dica.race.' plus that name. The compiler does not tie the two together here, so a new
 * name needs its text added by hand. The escape tip is registered in a call of its own, because it
 * takes its numbers from the police tuning.
 */
export type RaceTip =
  | 'police'
  | 'escape'
  | 'radar'
  | 'chaseMode'
  | 'blitz'
  | 'autobahn'
  | 'draft'
  | 'combo'
  | 'rain'
  | 'lights'
  | 'brake'
  | 'lookback';

// The 'dica.m-' keys are the lobby's and stand in no type here. The values carry their own tags,
// so they have to be shown as markup; set as plain text, the tags would be read out with the
// words.
registerTexts({
  'dica.race.police':
    '<b>Polícia na cola!</b> Não fique lento perto da viatura: a barra de prisão enche. Acelere, use o nitro e costure o trânsito até despistar.',
  'dica.race.radar':
    '<b>Radar!</b> Passar rápido perto de uma viatura chama a polícia. O <b>RDR</b> no canto de cima avisa antes.',
  'dica.race.chaseMode':
    '<b>Perseguição:</b> bateu uma vez, a polícia encosta. Bater de novo com ela colada = preso. Aguente os segundos sem bater.',
  'dica.race.blitz': '<b>Blitz à frente!</b> Mire no cavalete: ele quebra, a viatura não. Depois a polícia vem atrás.',
  'dica.race.autobahn': '<b>Trecho sem limite:</b> aqui o nitro não acaba. Segure e aproveite a pista aberta.',
  'dica.race.draft':
    '<b>Vácuo!</b> Atrás de outro piloto você ganha velocidade e nitro de graça. Saia de lado para passar.',
  'dica.race.combo': '<b>Combo!</b> Cada raspão emendado enche mais um pouco o nitro. Não deixe a sequência cair.',
  'dica.race.rain': '<b>Chuva:</b> dá para ver menos à frente. Troque de faixa mais cedo.',
  'dica.race.lights':
    'Toque no <b>farol</b> (à direita) para correr apagado: raspões rendem mais nitro, mas você enxerga menos.',
  'dica.race.brake': 'Pista fechada? Segure o <b>freio</b> até abrir uma brecha. Frear custa menos que bater.',
  'dica.race.lookback': 'Segure <b>olhar para trás</b> para ver quem vem na sua cola.',

  'dica.m-online': '<b>Corra com gente de verdade:</b> no Multiplayer tem pista livre e racha a qualquer hora.',
  'dica.m-garage': 'Na <b>Garagem</b> você troca de carro e muda pintura, rodas, peças e neon.',
  'dica.m-settings': 'Nos <b>Ajustes</b> você escolhe os controles, a câmera e os gráficos do seu jeito.',
  'dica.m-pass': 'O <b>Passe</b> tem missões todo dia. Cumpra correndo e pegue as recompensas.',
  'dica.m-chase': 'Em <b>Jogar</b> tem o modo <b>Perseguição</b>: fuja da polícia o máximo que conseguir.',
  'dica.m-account': '<b>Crie sua conta:</b> seu recorde entra no ranking e você ganha ouro jogando.',
  'dica.m-music': 'Prefere só o ronco do motor? Aqui você liga e desliga a <b>música</b>.',
  'dica.m-shop': 'Na <b>Loja</b> o ouro das suas corridas vira carros, pinturas e rastros.',

  'race.tipsOff': '<strong>Dicas desligadas</strong> · dá para religar nos Ajustes',
});
// The names in braces are filled from the second argument, so the tip follows the tuning when its
// distances or seconds change. They must match the field names of POLICE_TUNING: renaming
// lostSightTime there means renaming it here too.
registerTexts(
  {
    'dica.race.escape':
      '<b>Para despistar:</b> deixe a polícia a mais de {lostSightDistance} m por {lostSightTime} segundos, ou a {escapeDistance} m de uma vez. Nitro e raspões ajudam. Mais dicas na pausa.',
  },
  POLICE_TUNING,
);
