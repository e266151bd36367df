/** The mailbox's words. */
import { registerTexts } from '@/shell/text/texts';

// Registers the mailbox's Portuguese texts under their keys as the module loads. The first group
// serves the mailbox and its letters in general, the second the gifts. Other code refers to a text
// by its key and passes the values for the names in braces.
registerTexts({
  'soc.mail.title': 'Correio',
  'soc.mail.login': 'Entre na sua conta para receber cartas e presentes da equipe.',
  'soc.mail.loginBtn': 'Entrar',
  'soc.mail.offline': 'Sem conexão com o servidor agora. Feche e abra o correio de novo em instantes.',
  'soc.mail.empty': 'Sua caixa está vazia. As cartas da equipe (e os presentes) aparecem aqui.',
  'soc.mail.today': 'hoje',
  'soc.mail.yesterday': 'ontem',
  'soc.mail.daysAgo': { one: 'há {n} dia', other: 'há {n} dias' },
  'soc.mail.claimed': 'Coletado',
  'soc.mail.gift': 'Presente',
  'soc.mail.claim': 'Coletar',
  'soc.mail.claimAll': 'Coletar tudo',
  'soc.mail.linkEmail': 'Vincular e-mail',
  'soc.mail.seeTerms': 'Ver os termos',
  'soc.mail.review': 'Pedir revisão',
  'soc.mail.joinParty': 'Entrar no grupo',
  'soc.mail.got': 'Correio: {itens}',
  'soc.mail.failRetry': 'Não deu agora. Tente de novo.',
});

// For answers to a gift, {from} takes the sender's name and {item} the item's, so
// 'soc.mail.giftGot' can read "Presente de Ana: Noite". Renaming a placeholder means changing the
// calls in mailGift as well.
registerTexts({
  'soc.mail.openGiftAria': 'Abrir o presente de {from}',
  'soc.mail.tapOpen': 'Toque para abrir',
  'soc.mail.giftFrom': '<b>{from}</b> mandou um presente para você!',
  'soc.mail.giftFromMsg': '<b>{from}</b> mandou um presente para você:<br><q>{msg}</q>',
  'soc.mail.openGift': 'Abrir presente',
  'soc.mail.decline': 'Recusar',
  'soc.mail.reportMsg': 'Denunciar mensagem',
  'soc.mail.reported': 'Mensagem denunciada. A equipe vai olhar.',
  'soc.cm.failNow': 'Não deu agora.',
  'soc.mail.giftGot': 'Presente de {from}: {item}',
  'soc.mail.giftTag': 'de {from}',
  'soc.mail.returned': 'Você já tinha esse item: o presente voltou para {from}.',
  'soc.mail.declined': 'Presente recusado. Os diamantes voltaram para quem mandou.',
  'soc.mail.gone': 'Esse presente não está mais disponível.',
});
