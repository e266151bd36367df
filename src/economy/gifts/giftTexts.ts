/** The words of the gift dialog. */
import { registerTexts } from '@/shell/text/texts';

registerTexts({
  'loja.gift': 'Dar de presente',
  'loja.gf.title': 'Presentear um amigo',
  'loja.gf.send': 'Mandar',
  'loja.gf.history': 'Histórico',
  'loja.gf.close': 'Fechar',
  'loja.gf.loading': 'Carregando…',
  'loja.gf.soon': 'Presentes chegam na próxima atualização do servidor. Volte daqui a pouco!',
  'loja.gf.notGiftable': 'Esse item não pode ser dado de presente.',
  'loja.gf.fail': 'Não deu agora.',
  'loja.gf.failRetry': 'Não deu agora. Tente de novo.',
});

/* Sending one */
registerTexts({
  'loja.gf.step1': '1. Para qual amigo?',
  'loja.gf.noFriends': 'Você ainda não tem amigos. Adicione um amigo (Amigos) para mandar presentes.',
  'loja.gf.to': 'Para <b>{name}</b>',
  'loja.gf.change': 'trocar',
  'loja.gf.step2': '2. Escolha o presente',
  'loja.gf.kit': 'Kit',
  'loja.gf.step3': '3. Mensagem (opcional)',
  'loja.gf.placeholder': 'Ex.: Feliz aniversário!',
  'loja.gf.safe': 'Sem telefone, @ ou links: por segurança, a mensagem passa pelo filtro do chat.',
  'loja.gf.short': 'Faltam {qty} para este presente.',
  'loja.gf.balance': 'Seu saldo: {qty}',
  'loja.gf.limits':
    'Hoje: {a}/{b} presentes. Você paga com seus diamantes. O amigo tem {days} dias para abrir; se recusar ou não abrir, os diamantes voltam.',
  'loja.gf.done': '<b>Presente enviado!</b><br>{name} para {to}. Chega no Correio: é só abrir.',
  'loja.gf.again': 'Mandar outro',
});

/* What became of them */
registerTexts({
  'loja.gf.received': 'Recebidos',
  'loja.gf.noneIn': 'Nenhum ainda. Presentes novos chegam no Correio.',
  'loja.gf.sent': 'Enviados',
  'loja.gf.noneOut': 'Você ainda não mandou presentes.',
  'loja.gf.fromName': 'de {name}',
  'loja.gf.toName': 'para {name}',
  'loja.gf.cancel': 'Cancelar',
  'loja.gf.cancelledN': 'Presente cancelado: {n} diamantes voltaram.',
  'loja.gf.cancelled': 'Presente cancelado: os diamantes voltaram.',
  'loja.gf.st.pending': 'Esperando abrir',
  'loja.gf.st.accepted': 'Aberto',
  'loja.gf.st.declined': 'Recusado',
  'loja.gf.st.returned': 'Voltou (já tinha o item)',
  'loja.gf.st.cancelled': 'Cancelado',
  'loja.gf.st.expired': 'Venceu',
});
