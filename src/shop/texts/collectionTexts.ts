/** The collections, and the small window that is the same for everybody. */
import { registerTexts } from '@/shell/text/texts';

/* The collections */
registerTexts({
  'perso.col.title': 'Coleções',
  'perso.col.sub':
    'Junte todos os itens de uma coleção e ganhe um item exclusivo. O que falta sai em pacote, {off}% mais barato.',
  'perso.col.how1': 'Junte os itens',
  'perso.col.how2': 'Ganhe um exclusivo',
  'perso.col.how3': 'O que falta: -{off}%',
  'perso.col.progressAria': '{a} de {b} itens',
  'perso.col.items': 'Itens da coleção',
  'perso.col.own': 'Seu',
  'perso.col.has': 'você já tem',
  'perso.col.needs': 'Precisa da Gapcam',
  'perso.col.bonusGot': 'Bônus ganho',
  'perso.col.bonusAt': 'Complete e ganhe',
  'perso.col.excl': 'Exclusivo',
  'perso.col.confirm': 'Toque de novo para confirmar',
  'perso.col.complete': 'Completar os {n} que faltam',
  'perso.col.last': 'Falta só: {name}',
  'perso.col.buying': 'Comprando…',
  'perso.col.done': 'Coleção completa! Você ganhou {bonus}.',
  'perso.col.bought': 'Pronto: os itens já estão na sua garagem.',
  'perso.col.fail': 'Não deu para comprar agora. Tente de novo.',
  'perso.bonus.paint': 'Pintura {name}',
  'perso.bonus.neon': 'Neon {name}',
});

/* The rotating window */
registerTexts({
  'perso.vs.title': 'Vitrine da vez',
  'perso.vs.sub': 'Troca a cada {days} dias. A mesma para todo mundo.',
  'perso.vs.timerAria': 'Tempo até a vitrine trocar',
  'perso.vs.leftDays': '{d}d {hms}',
});
