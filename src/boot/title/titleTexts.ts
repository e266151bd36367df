/** What the apps' opening says. */
import { NICK_LENGTH } from '@/account/nickname';
import { registerTexts } from '@/shell/text/texts';
import '@/shell/update/updateTexts';

// Runs on import, which is why the modules that show these texts import this one for its effect
// alone. The numbered captions follow the order of the stages in `WeightedBar`, whose test expects
// two of them word for word. `{nome}` is filled in at each use. `boot.playingAs` holds markup and
// so has to be shown as HTML, not as plain text.
registerTexts({
  'boot.loading': 'Carregando',
  'boot.tag0': 'Esquentando os motores',
  'boot.tag1': 'Molhando o asfalto',
  'boot.tag2': 'Acendendo a cidade',
  'boot.tag3': 'Polindo a lataria',
  'boot.tag4': 'Preparando a pista',
  'boot.tag5': 'Ajustando os faróis',
  'boot.tag6': 'Tirando seu carro da garagem',
  'boot.tag7': 'Pista liberada',

  'boot.welcome': 'Bem-vindo, {nome}',
  'boot.playingAs': 'Jogando como <b>{nome}</b>',

  'boot.accAria': 'Conta Corvena',
  'boot.saveIt': 'Salve carros, ouro e recordes na sua conta',
  'boot.create': 'Criar conta',
  'boot.enter': 'Entrar',
  'boot.guest': 'Jogar sem conta',
  'boot.back': 'Voltar',
  'boot.nick': 'Apelido',
  'boot.pass': 'Senha',

  'boot.pickNick': 'Escolha seu apelido',
  'boot.yourNick': 'Seu apelido',
  'boot.nickSub': 'Aparece em cima do seu carro no online.',
  'boot.dice': 'Sugerir um apelido',
  'boot.continue': 'Continuar',
  'boot.nickChars': 'Só letras, números, espaço, _ . ou -',
  'boot.nickReserved': 'Esse apelido é reservado. Escolha outro.',
  'boot.nickBlocked': 'Esse apelido não é permitido. Escolha outro.',
});
// Registered apart because `{min}` and `{max}` come from `NICK_LENGTH` here. The callers ask for
// both texts without passing any values.
registerTexts(
  {
    'boot.nickPh': '{min} a {max} letras ou números',
    'boot.nick316': 'Use de {min} a {max} letras ou números.',
  },
  NICK_LENGTH,
);
