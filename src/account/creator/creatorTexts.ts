/** The words of the creator programme: a player's own code, and the support for a partner. */
import { registerTexts } from '@/shell/text/texts';
import { INVITATION_GOAL, INVITATION_REWARD } from '../invitationReward';
import { BUYER_BONUS_PCT, CODE_LENGTH, LINK_REMEMBERED } from './creatorCode';

// Placeholders in this group get their values at the lookup: openApoioSuggest passes code, name
// and days for criador.sgLead. The groups below bind values at registration, so moving a key
// between groups changes what its callers must pass. Texts with bold tags need an HTML lookup, as
// trHtml does for criador.sgLead. Fragments meant for the inside of another text bring their own
// separator: criador.apPerkEvery starts with a space and criador.apBonusThen with a comma, because
// {every} and {later} stand directly against the word before them. With 5, the first reads "compra
// de diamantes e +5% nas outras".
registerTexts({
  'criador.kicker': 'Programa de criadores',
  'criador.title': 'Seu código, sua galera',
  'criador.share':
    'Bora correr no Corvena? Racha de madrugada online, grátis no celular. Usa meu código {code} e ganha +{pct}% de diamantes nas recargas:',
  'criador.created': 'Código {code} criado! Agora é só espalhar.',
  'criador.changed': 'Pronto! Seu código agora é {code}. O antigo continua valendo nos links que você já mandou.',
  'criador.saveFail': 'Não deu para salvar agora. Tente de novo.',
  'criador.copied': 'Copiado!',
  'criador.supporting': 'Você apoia <b>{code}</b> até {date} · +{pct}% de diamantes em toda recarga',
  'criador.boostTitle': 'Vídeo com 10 mil visualizações?',
  'criador.boostSub': 'Mande o link no Discord: os melhores ganham destaque nas redes do Corvena.',
  'criador.boostBtn': 'Mandar o link',
  'criador.loading': 'Carregando…',
  'criador.retry': 'Tentar de novo',
  'criador.perkBuyer': 'de diamantes a mais para quem recarregar com o seu código',
  'criador.perkBack': 'dos diamantes de cada recarga voltam para você',
  'criador.perkTag': 'para sempre quando {need} pilotos recarregarem com ele',
  'criador.createLabel': 'Crie seu código',
  'criador.phCode': 'SEUCODIGO',
  'criador.creating': 'Criando…',
  'criador.create': 'Criar',
  'criador.cantCreate': 'Ainda não dá para criar o código.',
  'criador.youAre': 'Você é {tag}',
  'criador.forever': 'para sempre',
  'criador.tagInfo':
    'A tag aparece no seu nome no ranking, no online e em cima do carro. Escolha a ordem em Tags e emblemas.',
  'criador.progress': '{count} de {need} para a tag {tag}',
  'criador.leftOne': '{left} falta',
  'criador.leftMany': '{left} faltam',
  'criador.progressInfo': 'Conta cada piloto diferente que recarregar diamantes com o seu código.',
  'criador.newLabel': 'Novo código (só dá para trocar 1 vez)',
  'criador.phNew': 'NOVOCODIGO',
  'criador.saving': 'Salvando…',
  'criador.change': 'Trocar',
  'criador.cancel': 'Cancelar',
  'criador.oldStill': 'O código antigo continua valendo nos links que você já espalhou.',
  'criador.changeOnce': 'Trocar código (1 vez)',
  'criador.off': 'Seu código foi desativado pela equipe e não dá bônus no momento. Fale com a gente no Discord.',
  'criador.yourCode': 'Seu código',
  'criador.codeBonus': '+{pct}% de diamantes para quem usar',
  'criador.copy': 'Copiar',
  'criador.shareBtn': 'Compartilhar',
  'criador.copyLink': 'Copiar link',
  'criador.statUses': 'Recargas com seu código',
  'criador.statBuyers': 'Pilotos que apoiaram',
  'criador.statFriends': 'Amigos que entraram',
  'criador.statGems': 'Diamantes ganhos',
  'criador.howTitle': 'Como funciona',
  'criador.rule1':
    'Quem recarrega diamantes no site com o seu código paga o preço normal e ganha +{pct}% de diamantes. A 1ª recarga da pessoa já vem em dobro (sem o +{pct}%), e conta para você do mesmo jeito.',
  'criador.rule2':
    'O 1º código usado numa recarga fica ligado à pessoa por {days} dias: o bônus continua em toda recarga dela nesse tempo.',
  'criador.rule3':
    'Você ganha {bonus}% dos diamantes de cada recarga (liberam em {h} h, até {cap} por dia). Recargas do mesmo aparelho ou da mesma rede que você não contam.',
  'criador.milestone': '{n} amigos = {gold}',
  'criador.rule5': 'Abuso (contas falsas, spam, se passar por outra pessoa) desativa o código. Regras completas nos',
  'criador.terms': 'Termos',
  'criador.kindPaint': 'Pintura',
  'criador.kindTrail': 'Rastro',
  'criador.kindItem': 'Item',
  'criador.apApplying': 'Aplicando…',
  'criador.apAlready': 'Você já apoia esse criador.',
  'criador.apDone': 'Pronto! Agora você apoia {name}.',
  'criador.apFail': 'Não deu para aplicar agora. Tente de novo.',
  'criador.apKicker': 'Criadores parceiros',
  'criador.cpLabel': 'Apoie um criador',
  'criador.cpChecking': 'Conferindo o código…',
  'criador.cpPlus': '<b>+{pct}% de diamantes</b> nesta compra (+{gems} de bônus)',
  'criador.cpSupporting': 'Apoiando <b>{name}</b>',
  'criador.cpFirstDouble': '1ª recarga em <b>DOBRO</b>',
  'criador.cpOff': 'Código <b>{code}</b>: {off}% OFF e você apoia o criador.',
  'criador.cpValid': 'Código <b>{code}</b>: {plus} e você apoia o criador.',
  'criador.cpTester': 'Com código, vale o preço normal (sem o desconto tester).',
  'criador.apPanel': 'Painel do criador',
  'criador.apPartner': 'Você é criador parceiro. Seu código de apoiador: <b>{code}</b>',
  'criador.apCopyCode': 'Copiar código',
  'criador.apPickWait': 'Seu item grátis de <b>{name}</b> está esperando.',
  'criador.pending': '+{gems} liberam em até {h} h',
  'criador.apCarOf': 'Carro assinado de {name}',
  'criador.apCarYours': '{name} é seu! Ele já está na garagem.',
  'criador.apOwned': 'Já é seu',
  'criador.apPixShop': 'Também sai no Pix pela',
  'criador.apSiteShop': 'loja do site',
  'criador.apBuyFail': 'Não deu para comprar agora.',
  'criador.apPickBtn': 'Escolher item grátis',
  'criador.apBonusEach': '+{pct}% de diamantes em cada compra de diamantes',
  'criador.apBonusNext': '+{pct}% de diamantes na sua próxima compra de diamantes{later}',
  'criador.apBonusThen': ', depois +{every}% em cada uma',
  'criador.apIos': 'Você apoia <b>{name}</b> até {date}.',
  'criador.apV2': 'Você apoia <b>{name}</b> (código {code}) até {date}',
  'criador.apBonusUsed': 'bônus de +{pct}% já usado neste apoio',
  'criador.apV1':
    'Você apoia o código <b>{code}</b> até {date}{bonus}. Depois dessa data dá para escolher um criador parceiro.',
  'criador.apV1Bonus': '+{pct}% de diamantes em cada recarga',
  'criador.apFree': 'Grátis',
  'criador.apFreeSub': '1 pintura ou 1 rastro do criador, seu para sempre',
  'criador.apPerk': 'de diamantes na 1ª compra de diamantes{every}, nos {days} dias de apoio',
  'criador.apPerkEvery': ' e +{every}% nas outras',
  'criador.apCodeLabel': 'Código de apoiador',
  'criador.apCodePh': 'codigo',
  'criador.apApply': 'Aplicar',
  'criador.apHint':
    'Você fica com o criador por {days} dias, sem troca no período. Depois pode aplicar o mesmo ou outro.',
  'criador.apGiftFrom': 'Presente de {name}',
  'criador.apPickTitle': 'Escolha seu item grátis',
  'criador.apPickLead': 'Você agora apoia {name}. Escolha 1 item: ele fica com você para sempre.',
  'criador.apLater': 'Escolher depois',
  'criador.apSaving': 'Guardando…',
  'criador.apSaved': 'Pronto! Já está na sua garagem.',
  'criador.apPickFail': 'Não deu agora. Tente de novo.',
  'criador.sgTitle': 'Você veio pelo link de {name}?',
  'criador.sgLead': 'Aplicar o código <b>{code}</b>? Você fica apoiando {name} por {days} dias.',
  'criador.sgYes': 'Sim, aplicar',
  'criador.sgNo': 'Não',
  'criador.sgFail': 'Não deu agora.',
});
// CODE_LENGTH supplies {min} and {max}, so these texts name the same bounds that isCreatorCode and
// maskCode apply: "O código precisa de 4 a 16 letras ou números." Its property names must equal
// the placeholders, so renaming one means changing these strings too. Letters here means A to Z
// without accents: maskCode turns "joão1" into "joo1", and as the two differ, isCreatorCode
// rejects the typed form although it is long enough.
registerTexts(
  {
    'criador.errLen': 'O código precisa de {min} a {max} letras ou números.',
    'criador.createHint':
      '{min} a {max} letras ou números. Seu apelido é a melhor escolha: fácil de lembrar no vídeo. Dá para trocar 1 vez.',
    'criador.apErrLen': 'O código tem de {min} a {max} letras ou números.',
  },
  CODE_LENGTH,
);
// The constant is a bare number, so it is wrapped in an object to give it the placeholder's name;
// 10 makes criador.cpAsk read "Ganhe +10% de diamantes". Plus and per cent signs stand in the
// text, so the value must stay 10 and not become 0.1. {code} in criador.cpFirst is not bound here
// and still has to come from the lookup. Texts such as criador.codeBonus and criador.rule1 also
// use {pct} but belong to the first group, so their callers must pass it.
registerTexts(
  {
    'criador.cpFirst':
      'Código <b>{code}</b> aplicado. Sua 1ª recarga já vem em <b>DOBRO</b> (o +{pct}% vale nas próximas) e você apoia o criador.',
    'criador.cpAsk': 'Tem o código de um criador? Ganhe +{pct}% de diamantes e apoie quem te chamou.',
  },
  { pct: BUYER_BONUS_PCT },
);
// Only the gold is taken from INVITATION_REWARD, while INVITATION_GOAL hands over all its
// properties, which ties their names to the placeholders. The spread comes last, so a property
// called gold in the goal would replace the reward's. A placeholder that neither object covers has
// to be filled at the lookup. {tickets} and {gold} touch each other, so a value for tickets must
// end with its own separator: "2 giros e " before 500 would read "dá 2 giros e 500 de ouro".
registerTexts(
  {
    'criador.rule4':
      'Convite: cada amigo que entra pelo seu link e faz {races} corridas dá {tickets}{gold} de ouro para os dois. Marcos: {miles}.',
  },
  { gold: INVITATION_REWARD.gold, ...INVITATION_GOAL },
);
// openApoioSuggest looks this text up with tr and passes no values, so {hours} has to be bound
// here. LINK_REMEMBERED is already an object with that property and can be passed whole. The
// number appears twice, 48 each time: once for how recently the link was opened, once for when the
// network address is deleted. Changing the constant therefore changes what the player is told
// about stored data, and it has to agree with how long the address is really kept.
registerTexts(
  {
    'criador.sgFine':
      'Perguntamos porque o link desse criador foi aberto nesta mesma rede nas últimas {hours} horas. O endereço de rede fica guardado só para esta pergunta e é apagado em {hours} horas.',
  },
  LINK_REMEMBERED,
);
