/** The texts of the profile: its header, the invitation, the export and the change of nickname. */
import { TRAILS } from '@/cars/cosmetics/trails';
import { VIP_GEMS } from '@/economy/promisedGifts';
import { registerTexts } from '@/shell/text/texts';
import { INVITATION_GOAL, INVITATION_REWARD } from '../invitationReward';
import { NICK_LENGTH } from '../nickname';

// The placeholders of this group are filled by whoever calls `tr`, so their names must match the
// values passed there: `{data}` for the VIP's date, `{file}` for the export. An entry with `one`
// and `other` is chosen by `n`: 1 gives "1 amigo entrou", 3 gives "3 amigos entraram". The text of
// `conta.youHave` begins with a space and a dot because it is made to follow another text.
registerTexts({
  'conta.friends': 'Amigos',
  'conta.friendsNote': 'Veja quem está online e entre na sala deles',
  'conta.public': 'Como os outros te veem',
  'conta.publicNote': 'Seu carro, recordes, medalhas e curtidas',
  'conta.yourProfile': 'Seu perfil',
  'conta.vipUntil': 'VIP até {data}',
  'conta.titleSaved': 'Título salvo!',
  'conta.admSending': 'Enviando…',
  'conta.inviteCount': { one: '{n} amigo entrou pelo seu convite', other: '{n} amigos entraram pelo seu convite' },
  'conta.share': 'Compartilhar',
  'conta.copy': 'Copiar',
  'conta.copied': 'Copiado!',
  'conta.selected': 'Selecionado: copie',
  'conta.typePass': 'Digite sua senha para confirmar.',
  'conta.preparing': 'Preparando…',
  'conta.exportDone': 'Pronto! O arquivo com os seus dados foi gerado.',
  'conta.myData': 'Meus dados do Corvena',
  'conta.yourData': 'Seus dados',
  'conta.copyData': 'Copie o texto e salve num arquivo ({file}).',
  'conta.close': 'Fechar',
  'conta.renameBtn': 'Trocar nome',
  'conta.renameBtnSub': 'Mude seu apelido. Tudo fica na conta',
  'conta.yourAccount': 'Sua conta',
  'conta.newNick': 'Novo apelido',
  'conta.renameKeep':
    'Recordes, carros, amigos, clã, diamantes, ouro, VIP e Passe continuam na conta. Seu apelido antigo fica ' +
    'guardado por alguns dias para ninguém se passar por você.',
  'conta.renameGo': 'Trocar',
  'conta.nickNow': 'Seu apelido agora: {nome}',
  'conta.loadingPrice': 'Carregando o preço...',
  'conta.renameOff': 'Trocar o apelido ainda não está liberado.',
  'conta.freeFirst': 'Grátis (primeira vez)',
  'conta.promo': 'Promoção',
  'conta.renameWait': 'Você trocou de apelido há pouco. Dá para trocar de novo em {tempo}.',
  'conta.days': { one: '{n} dia', other: '{n} dias' },
  'conta.price': 'Preço: {preco}',
  'conta.youHave': ' · você tem {qtd}',
  'conta.confirmBecome': 'Confirmar: virar {nome}',
  'conta.confirmPay': 'Confirmar e pagar {preco}',
  'conta.nickSame': 'Esse já é o seu apelido.',
  'conta.needGems': {
    one: 'Falta {n} diamante. Pegue diamantes na Loja.',
    other: 'Faltam {n} diamantes. Pegue diamantes na Loja.',
  },
  'conta.renamed': 'Pronto! Agora você é {nome}. O jogo vai reabrir.',
});
// The second argument supplies values already at registration: `{gold}` comes from the reward
// itself, so a changed reward changes the text too. `{giros}` is passed at each call and brings
// its own " + " at the end, which is why no space or plus stands between the two. Where luck is
// hidden it is empty, and the sentence still reads well.
registerTexts(
  {
    'conta.inviteTitle': 'Convide amigos · {giros}{gold} de ouro para cada um',
    'conta.invite':
      'Bora correr no Corvena? Racha de madrugada online, grátis no celular. Baixa pelo meu link que a gente ganha ' +
      '{giros}{gold} de ouro cada:',
  },
  INVITATION_REWARD,
);
// The limits come from the rule for nicknames itself, so the message cannot promise another length
// than the one that is checked.
registerTexts({ 'conta.nickBad': 'Apelido deve ter de {min} a {max} letras ou números.' }, NICK_LENGTH);
// A group of its own because `{races}` comes from the goal, not from the reward above.
registerTexts(
  { 'conta.inviteHow': 'Seu amigo cria a conta pelo seu link e faz {races} corridas. Os dois ganham no Correio.' },
  INVITATION_GOAL,
);
registerTexts({ 'conta.vipGems': '+{gems} diamantes' }, VIP_GEMS);
// Counts the list of trails, so adding one needs no change to this text.
registerTexts(
  { 'conta.vipLooks': 'Todas as pinturas especiais, os {trails} rastros, neon RGB e placa personalizada' },
  { trails: TRAILS.length },
);
