/** The words of the squad's lobby. */
import { PARTY_CODE_LENGTH } from '@/group/party/partyCode';
import { registerTexts } from '@/shell/text/texts';

// The names in braces must match the keys the callers pass, such as `nome`, `nomes`, `a` and `b`.
// Texts with tags in them, like the ready count and the search clock, are fetched with trHtml so
// that the tags work as markup. The texts that begin with a dot are joined straight onto the one
// before them, so their leading space and dot are the only separator; without these the count and
// the names would run together.
registerTexts({
  'soc.squad.plusAria': 'Convidar um amigo para o grupo',
  'soc.squad.leader': 'Líder do grupo',
  'soc.cb.memberAria': 'Opções de {nome}',
  'soc.squad.stReconn': 'Reconectando',
  'soc.squad.modeAriaLead': 'Modo: {title} {word}, {sub}. Toque para trocar o modo',
  'soc.squad.modeAria': 'Modo: {title} {word}, {sub}',
  'soc.squad.play': 'Jogar',
  'soc.squad.start': 'Iniciar',
  'soc.squad.waiting': 'Esperando',
  'soc.squad.readyCount': '<b>{a} de {b}</b> prontos',
  'soc.squad.waitingFor': ' · Esperando {nomes}',
  'soc.squad.inRace': '{nome} (na corrida)',
  'soc.squad.backToLobby': ' · {nomes} voltando ao lobby',
  'soc.squad.allReady': ' · todos prontos!',
  'soc.squad.goReady': 'Ir com os {n} prontos',
  'soc.squad.goAlone': 'Ir sozinho',
  'soc.squad.going': '<strong>{nome}</strong> · o grupo está entrando…',
  'soc.squad.searchingFor': 'Buscando <b>{tempo}</b>',
  'soc.squad.est': ' · estimativa {est}',
  'soc.squad.searching': 'Buscando',
  'soc.squad.pickTitle': 'Modo de jogo',
  'soc.squad.pickAria': 'Escolher o modo',
  'soc.squad.pickN': 'Vocês são {n}: a partida sai {word}',
  'soc.squad.pickSolo': 'Sozinho sai SOLO. Chame amigos para DUO, TRIO ou SQUAD',
  'soc.squad.farolOn': 'Farol do carro: aceso (tocar para apagar)',
  'soc.squad.farolOff': 'Farol do carro: apagado (tocar para acender)',
  'soc.squad.tapLeave': 'toque de novo para sair',
  'soc.squad.tapLeaveAria': 'Toque de novo para sair do grupo',
});

// Some keys here belong to wider groups, `soc.party` and `soc.cm`, and are not used by one panel
// alone: the bar's cancel button during a search takes `soc.cm.cancel` from this list. The group
// count ends in a space so that another sentence can follow it directly.
registerTexts({
  'soc.squad.callFriends': 'Chamar amigos',
  'soc.squad.inGroupN': '{a} de {b} no grupo. ',
  'soc.squad.invNote': 'O convite chega na hora no jogo do seu amigo.',
  'soc.squad.loginText': 'Entre na sua conta para chamar amigos pelo jogo.',
  'soc.squad.onlineN': 'Online · {qtd}',
  'soc.squad.offlineN': 'Offline · {qtd}',
  'soc.squad.noFriends':
    'Você ainda não tem amigos para chamar. Adicione pelo apelido e eles aparecem aqui, com quem está online.',
  'soc.squad.asked': 'Pedido enviado',
  'soc.cb.sheetTitle': 'Comboio',
  'soc.cb.sheetText': 'Convite aberto no chat Global: quem tocar em ENTRAR cai no seu grupo.',
  'soc.squad.orLink': 'Ou chame por link',
  'soc.squad.createShare': 'Criar grupo e mandar o link',
  'soc.squad.codeIs': 'Código do grupo <b>{code}</b>',
  'soc.squad.codePh': 'Código de grupo',
  'soc.party.shareLink': 'Compartilhar link',
  'soc.party.join': 'Entrar',
  'soc.cm.loginBtn': 'Entrar na conta',
  'soc.cm.loading': 'Carregando…',
  'soc.cm.addFriends': 'Adicionar amigos',
  'soc.cm.close': 'Fechar',
  'soc.cm.cancel': 'Cancelar',
  'soc.cm.st.menu': 'online',
});
// Registered apart because this text comes with a value of its own. The length is taken from the
// party code's constant, so the sentence does not have to be edited when that number changes.
registerTexts({ 'soc.squad.codeLen': 'o código tem {letters} letras ou números' }, { letters: PARTY_CODE_LENGTH });

// Only the level text has a blank, `n`, which must be given when it is fetched; the rest are fixed
// words.
registerTexts({
  'soc.squad.joined': 'Entrou no grupo',
  'soc.squad.joinedLevel': 'Nível {n}',
  'soc.squad.fx.chall': 'Challenger',
  'soc.squad.fx.staff': 'Equipe Corvena',
  'soc.squad.fx.gt': 'Verificado',
  'soc.squad.fx.gm': 'Grão-Mestre',
  'soc.squad.fx.inf': 'Influenciador',
  'soc.squad.fx.pro': 'PRO S1',
});
