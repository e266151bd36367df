/** The texts of the password reset, the recovery codes and the recovery e-mail. */
import { registerTexts } from '@/shell/text/texts';
import { PASSWORD_LENGTH } from '../password/passwordRule';
import { ADDRESS_STAYS, FRESH_SIGN_IN, MAIL_CODE, RECOVERY_WAIT, SUPPORT_CODE } from './codeRules';

// Registers the Portuguese texts as a side effect of being imported, so the import has to run
// before any of the keys is looked up. The first call holds texts without fixed numbers. The later
// ones also pass an object whose fields fill placeholders of the same name, which keeps the
// wording in step with the rules. They are separate calls because one name can mean different
// values: minutes is 30 for a support code and 10 for a mailed one. Placeholders outside those
// objects, such as {mail}, are filled where the text is used.
registerTexts({
  'recup.forgot': 'Esqueci a senha',
  'recup.forgotSub':
    'Troque a senha com um código e entre de novo. Seu progresso, carros, ouro e diamantes continuam na conta.',
  'recup.nick': 'Apelido',
  'recup.nickHint': 'o nome no jogo, não o e-mail',
  'recup.code': 'Código',
  'recup.codeHint': 'de recuperação, do suporte ou do e-mail',
  'recup.sendMail': 'Receber um código no meu e-mail',
  'recup.newPass': 'Senha nova',
  'recup.newPass2': 'Confirmar senha nova',
  'recup.pass2Ph': 'Digite a senha de novo',
  'recup.go': 'Trocar senha e entrar',
  'recup.noCode': 'Não tenho código',
  'recup.helpGoogle':
    'Se a conta tem o <b>Google</b> ligado, volte e toque em <b>Continuar com o Google</b>: entra sem senha.',
  'recup.discord': 'Discord do Corvena',
  'recup.warn': 'A equipe <b>nunca</b> pede sua senha. Não passe códigos para ninguém.',
  'recup.back': 'Voltar para entrar',
  'recup.title': 'Recuperar a conta',
  'recup.boxSub':
    'Se esquecer a senha, um <b>código de recuperação</b> troca a senha (em "Esqueci a senha"). Cada código vale ' +
    'uma vez. Guarde num lugar seguro e não mostre para ninguém.',
  'recup.curPass': 'Senha atual',
  'recup.make': 'Criar códigos',
  'recup.makeNew': 'Criar novos',
  'recup.yourCodes': 'Seus códigos de recuperação',
  'recup.codesHint':
    '<b>Eles aparecem só agora.</b> Tire um print, copie ou baixe. Quem tiver um código consegue trocar sua ' +
    'senha.',
  'recup.copy': 'Copiar',
  'recup.dl': 'Baixar .txt',
  'recup.done': 'Já guardei',
  'recup.mailTitle': 'E-mail de recuperação <em>(opcional)</em>',
  'recup.mailPh': 'voce@exemplo.com',
  'recup.sendCode': 'Mandar código',
  'recup.sendCodeNew': 'Mandar código ao novo',
  'recup.news': 'Quero receber novidades do Corvena neste e-mail (no máximo um convite, dá para sair quando quiser)',
  'recup.confirm': 'Confirmar',
  'recup.mailWhy':
    'Serve para o código se você esquecer a senha e para os avisos da conta (compras e segurança). Propaganda, só ' +
    'se você marcar acima. Não aparece para ninguém e some se você excluir a conta.',
  'recup.protect': 'Proteja sua conta',
  'recup.protectSub':
    'Se esquecer a senha, você pode perder a conta. Crie <b>códigos de recuperação</b> (leva 1 minuto) ou ligue o ' +
    '<b>Google</b>. Ligar o Google NÃO apaga nada: tudo continua nesta conta.',
  'recup.notNow': 'Agora não',
  'recup.nickFirst': 'Digite seu apelido primeiro.',
  'recup.notEmail':
    'Digite o seu apelido (o nome que aparece no jogo), não o e-mail. O código vai para o e-mail ligado a essa ' +
    'conta.',
  'recup.fail': 'Não deu certo. Tente de novo.',
  'recup.failShort': 'Não deu certo.',
  'recup.fill': 'Preencha o apelido e o código.',
  'recup.resetSelf': 'Senha trocada! Você gastou 1 código: restam {n}. Se quiser, crie códigos novos.',
  'recup.resetSupport': 'Senha trocada! Agora crie códigos de recuperação para não depender do suporte da próxima vez.',
  'recup.stCount': '<b>{left}</b> de {total} códigos de recuperação guardados',
  'recup.stAt': ' · criados em {data}',
  'recup.stLow': '. Estão acabando: crie novos.',
  'recup.stNone': 'Você ainda não tem códigos de recuperação.',
  'recup.remove': 'Remover',
  'recup.change': 'Trocar',
  'recup.googleMail': 'Sem e-mail extra. O código também pode ir para o e-mail do Google ({mail}).',
  'recup.noMail': 'Nenhum e-mail confirmado.',
  'recup.passToMake': 'Digite sua senha atual para criar os códigos.',
  'recup.confirmNew': 'Criar códigos novos? Os códigos antigos param de valer.',
  'recup.creating': 'Criando…',
  'recup.sending': 'Mandando…',
  'recup.file':
    'Corvena · códigos de recuperação da conta {nome}\nCriados em {data}\n\n' +
    'Cada código vale UMA vez, em Entrar → "Esqueci a senha".\n' +
    'Não mostre para ninguém. A equipe do Corvena nunca pede estes códigos.\n\n',
  'recup.copied': 'Copiado! Cole num lugar seguro (bloco de notas, e-mail para você mesmo).',
  'recup.noCopy': 'Não deu para copiar aqui. Tire um print da tela.',
  'recup.downloaded': 'Arquivo baixado. Guarde num lugar seguro.',
  'recup.noDl': 'Não deu para baixar aqui. Tire um print da tela.',
  'recup.typeMail': 'Digite o e-mail.',
  'recup.passToConfirm': 'Digite sua senha atual para confirmar.',
  'recup.days': { one: '{n} dia', other: '{n} dias' },
  'recup.hours': { one: '{n} hora', other: '{n} horas' },
  'recup.and': '{a} e {b}',
  'recup.lessHour': 'menos de 1 hora',
  'recup.waitMsg': 'O e-mail sai da conta em <b>{left}</b> ({quando}). Até lá ele ainda vale para recuperar a conta.',
  'recup.waitCancel': 'Cancelar pedido',
  'recup.changing':
    'Agora digite o e-mail novo. Ele também recebe um código para confirmar. Até lá, o e-mail atual continua ' +
    'valendo.',
  'recup.sendAnother': 'Mandar outro código',
  'recup.sendToMail': 'Mandar código para o e-mail',
  'recup.lostMail': 'Não tenho mais acesso a esse e-mail',
  'recup.waitAskChange': ' Depois, você coloca o e-mail novo.',
  'recup.cancelAsk': 'Cancelar o pedido? O e-mail continua na conta.',
});
// The two rules can be merged because their fields differ: hours gives 24 and minutes gives 15. A
// field added to both under one name would keep only the value of FRESH_SIGN_IN, which is spread
// last, and the sentence would then show the wrong number for the other rule.
registerTexts(
  {
    'recup.delay':
      'Por segurança, estes códigos passam a valer daqui a {hours} horas (para valer na hora: saia, entre de novo e ' +
      'crie em até {minutes} minutos).',
  },
  { ...RECOVERY_WAIT, ...FRESH_SIGN_IN },
);
// Here {days} becomes 7, while {after} is left for waitAsk in the mail part. It passes either an
// empty string or a sentence that begins with its own space, which is why no space stands before
// {after}. Adding one would leave a double space when an address is being changed.
registerTexts(
  {
    'recup.waitAsk':
      'Sem acesso ao e-mail, ele só sai da conta daqui a {days} dias. Até lá ele continua valendo e recebe um aviso para ' +
      'cancelar, se não foi você.{after} Continuar?',
  },
  ADDRESS_STAYS,
);
// Both variants take 30 for {minutes}, and {discord} receives a link or the plain name from
// helpHtml. The web text opens with "Senão" because it follows the Google paragraph. Store builds
// leave that paragraph out, so their text has to stand alone, and it speaks of a purchase receipt
// instead of Pix.
registerTexts(
  {
    'recup.helpSupportApp':
      'Fale com o suporte no {discord}. A equipe confere que a conta é sua (por exemplo: comprovante de compra, ' +
      'carro e cor que você usa, quando entrou) e manda um código que vale {minutes} minutos.',
    'recup.helpSupportWeb':
      'Senão, fale com o suporte no {discord}. A equipe confere que a conta é sua (por exemplo: comprovante do Pix, ' +
      'carro e cor que você usa, quando entrou) e manda um código que vale {minutes} minutos.',
  },
  SUPPORT_CODE,
);
// With the present rule {digits} becomes 6 and {minutes} becomes 10, and {mail} is filled with the
// address markup when the gate is drawn. The sample in recup.codePh mirrors maskCode: three groups
// of four make its twelve characters. That mask has its own literal 6 for mailed codes, so a
// change of MAIL_CODE.digits must be made there too, or longer codes would be split by dashes
// while being typed.
registerTexts(
  {
    'recup.codePh': 'XXXX-XXXX-XXXX ou {digits} números',
    'recup.sixDigits': '{digits} números',
    'recup.sentCode': 'Mandamos um código de {digits} números para {mail}. Ele vale por {minutes} minutos.',
    'recup.willSendRemove': 'Para remover o e-mail, vamos mandar um código de {digits} números para {mail}.',
    'recup.willSendChange': 'Para trocar o e-mail, vamos mandar um código de {digits} números para {mail}.',
    'recup.typeCode': 'Digite o código de {digits} números que chegou no e-mail.',
  },
  MAIL_CODE,
);
// Both texts take {min} from the same constant that submitReset compares the length with, so the
// hint in the empty field, the refusal and the check agree. PASSWORD_LENGTH also carries a max,
// which neither text mentions: the field's maxlength applies it while typing.
registerTexts(
  {
    'recup.passPh': 'Pelo menos {min} caracteres',
    'recup.pwMin': 'A senha nova precisa ter pelo menos {min} caracteres.',
  },
  PASSWORD_LENGTH,
);
