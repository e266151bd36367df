/** The texts of the sign-in form and of the ways of signing in. */
import { registerTexts } from '@/shell/text/texts';
import { NICK_LENGTH } from '../nickname';
import { PASSWORD_LENGTH } from '../password/passwordRule';
import { FRESH_SIGN_IN } from '../recovery/codeRules';

// Registers the texts when the module is loaded and exports nothing, which is why googleApp and
// signInMethods import it for its effect alone. In this first group, names in braces are filled in
// by the caller, so {nome}, {code} and {site} must match the properties given to tr or trHtml;
// renaming one means changing both sides. Texts holding tags, such as conta.gappCode and
// conta.glinkWhy, are read with trHtml, so a tag added to a text that is read with tr needs a
// change at its call too.
registerTexts({
  'conta.enter': 'Entrar',
  'conta.create': 'Criar conta',
  'conta.createMine': 'Criar minha conta',
  'conta.termsNeed': 'Para criar a conta, marque que leu e aceita os Termos de uso e as Regras da comunidade.',
  'conta.pickNick': 'Escolha seu apelido.',
  'conta.fillBoth': 'Preencha apelido e senha.',
  'conta.notEmail': 'Aqui vai o seu apelido (o nome que aparece no jogo), não o e-mail.',
  'conta.saving': 'Salvando…',
  'conta.pwCreated': 'Senha criada! Agora você entra também com o apelido {nome} e essa senha.',
  'conta.cancel': 'Cancelar',
  'conta.linking': 'Vinculando…',
  'conta.googleLoading': 'Carregando o Google…',
  'conta.googleApp': 'Entrar com Google',
  'conta.gappWait': 'Abrimos o Google no navegador. Entre lá e depois volte para o app.',
  'conta.gappCode': 'A página vai pedir para conferir este código: <b>{code}</b>',
  'conta.googleTimeout': 'O tempo para entrar acabou. Toque em Entrar com Google de novo.',
  'conta.googleConnected': 'Google conectado',
  'conta.googleLinked': '✓ Google vinculado',
  'conta.googleOrPass': 'Você entra com o Google ou com apelido e senha.',
  'conta.googleLinkedMsg': 'Pronto! Tudo continua igual, agora você também entra com o Google.',
  'conta.glinkWhy':
    'Ligue o Google para entrar também com ele, sem digitar senha. <b>Ligar o Google NÃO apaga nada</b>: seu ' +
    'progresso, carros, diamantes e ouro continuam nesta conta. Você só ganha mais um jeito de entrar (e de ' +
    'recuperar a conta).',
  'conta.glinkSame':
    '<b>Tudo continua igual.</b> Ligar o Google não cria outra conta e não apaga nada: recorde, carros, ' +
    'diamantes, ouro, VIP e Passe ficam nesta conta ({nome}). Depois você entra com o Google ou com apelido e ' +
    'senha, como preferir.',
  'conta.glinkBrowser': 'Para vincular o Google, abra o jogo no navegador ({site})',
  'conta.appleGo': 'Continuar com a Apple',
  'conta.appleConnected': 'Apple conectada',
  'conta.alinkWhy':
    'Vincule seu ID Apple para entrar com ele, sem digitar senha. Nada da sua conta muda: progresso, carros, ' +
    'diamantes e ouro continuam aqui.',
  'conta.alinkGo': 'Vincular com a Apple',
  'conta.appleDone': '✓ Apple vinculada',
  'conta.appleLinked': 'Pronto! Tudo continua igual, agora você também entra com a Apple.',
  'conta.appleNo': 'Entrar com a Apple não está disponível neste aparelho.',
  'conta.appleNoLogin': 'A Apple não devolveu o login. Tente de novo.',
  'conta.appleFail': 'Não foi possível entrar com a Apple. Tente de novo.',
  'conta.soTitle': 'Crie uma senha para sua conta',
  'conta.soSub': 'Assim você entra em qualquer aparelho, até no app, com o apelido <b></b> e essa senha.',
  'conta.pass': 'Senha',
  'conta.pass2': 'Confirmar senha',
  'conta.soSave': 'Salvar senha',
  'conta.pwCreatedShort': 'Senha criada!',
  'conta.sameGoogle': 'Use o mesmo Google desta conta.',
  'conta.reauthGoogle': 'Por segurança, confirme que é você entrando com o Google.',
  'conta.confirmGoogle': 'Confirmar com Google',
  'conta.notNow': 'Agora não',
});
// This text stands apart because its value is given at registration: {minutes} comes from
// FRESH_SIGN_IN, and a change to that rule reaches the sentence without an edit here. The name in
// braces has to stay the name of the field.
registerTexts(
  {
    'conta.reauthLater':
      'Por segurança, saia da conta e entre de novo com o Google. Depois crie a senha em até {minutes} minutos.',
  },
  FRESH_SIGN_IN,
);
// {min} and {max} are taken from PASSWORD_LENGTH, so callers such as renderLogins ask for
// conta.newPass without passing values. The constant lives beside hasPasswordLength, whose refusal
// is what brings up conta.pwLen. With a min of 8, for example, conta.passRule would read "Pelo
// menos 8 caracteres".
registerTexts(
  {
    'conta.passRule': 'Pelo menos {min} caracteres',
    'conta.newPass': 'Nova senha ({min}+ caracteres)',
    'conta.pwMin': 'A senha precisa ter pelo menos {min} caracteres.',
    'conta.pwLen': 'A senha precisa ter de {min} a {max} caracteres.',
    'conta.soPwPh': 'Senha ({min} a {max} caracteres)',
  },
  PASSWORD_LENGTH,
);
// Needs a call of its own: the nickname's limits are also called min and max, and in one shared
// set of values they would collide with those of the password.
registerTexts({ 'conta.nickRule': '{min} a {max} letras ou números' }, NICK_LENGTH);
