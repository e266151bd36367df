/** Paying by card, and the club. */
import { CLUB_GEMS, CLUB_TERM } from '@/economy/promisedGifts';
import { registerTexts } from '@/shell/text/texts';

/* The card */
registerTexts({
  'pay.card': 'Cartão de crédito',
  'pay.trustMain': 'Pagamento seguro processado pelo PagBank',
  'pay.trustSub': 'Os diamantes caem na hora após a confirmação.',
  'pay.fullName': 'Nome completo',
  'pay.cpf': 'CPF do titular',
  'pay.phone': 'Celular com DDD',
  'pay.email': 'E-mail',
  'pay.cardNumber': 'Número do cartão',
  'pay.cardHolder': 'Nome impresso no cartão',
  'pay.month': 'Mês',
  'pay.year': 'Ano',
  'pay.payAmount': 'Pagar {price}',
  'pay.legalAppmax':
    'À vista (1x). Pagamento processado pela <b>Appmax</b>: os dados do cartão vão direto para ela, o Corvena não vê nem guarda o número do cartão. Nome, CPF, e-mail e celular vão para a Appmax só para o pagamento e a prevenção de fraude.',
  'pay.legalPagbank':
    'À vista (1x). Pagamento processado pelo <b>PagBank</b>: os dados do cartão ficam numa área isolada e são criptografados no seu aparelho pelo próprio PagBank. O Corvena não vê, não recebe e não guarda o número nem o CVV. Nome, CPF e e-mail vão para o PagBank só para o pagamento e a prevenção de fraude.',
  'pay.privacy': 'Privacidade',
  'pay.terms': 'Termos',
  'pay.backPix': '‹ Voltar e pagar com Pix',
  'pay.frameTitle': 'Dados do cartão (PagBank)',
  'pay.cashCard': '{name} · à vista no cartão',
  'pay.sandbox': 'Modo de testes do {who}: use um cartão de teste.',
});

/* What is wrong with the fields */
registerTexts({
  'pay.errName': 'Informe seu nome completo.',
  'pay.errCpf': 'Informe um CPF válido.',
  'pay.errPhone': 'Informe o celular com DDD.',
  'pay.errEmail': 'Informe um e-mail válido.',
  'pay.errNumber': 'Confira o número do cartão.',
  'pay.errHolder': 'Escreva o nome como está no cartão.',
  'pay.errMonth': 'Confira o mês da validade.',
  'pay.errYear': 'Confira o ano da validade.',
  'pay.errCvv': 'Confira o CVV (3 ou 4 números no verso).',
  'pay.checkCard': 'Confira os dados do cartão.',
});

/* How the payment stands */
registerTexts({
  'pay.loading': 'Carregando o pagamento seguro…',
  'pay.cantLoad': 'Não deu para carregar o pagamento com cartão agora. Tente de novo ou pague com Pix.',
  'pay.processing': 'Processando…',
  'pay.checking': 'Conferindo o cartão…',
  'pay.checkingAppmax': 'Conferindo o cartão com a Appmax…',
  'pay.cantRead': 'Não deu para ler o cartão. Confira os dados e tente de novo.',
  'pay.cantReadNow': 'Não deu para ler o cartão agora. Tente de novo ou pague com Pix.',
  'pay.appmaxRefused': 'A Appmax não aceitou os dados do cartão. Confira e tente de novo.',
  'pay.paying': 'Pagando…',
  'pay.approved': 'Aprovado!',
  'pay.refused': 'Recusado: {reason} Nada foi cobrado.',
  'pay.notApproved': 'o pagamento não foi aprovado.',
  'pay.failNow': 'Não foi possível pagar agora. Tente de novo.',
  'pay.reversed': 'Este pagamento foi estornado.',
  'pay.review': 'Em análise antifraude do {who}. {more}',
  'pay.reviewFast': 'Costuma levar poucos segundos…',
  'pay.reviewSlow':
    'Pode levar mais um pouco: os diamantes caem sozinhos quando aprovar, mesmo se você fechar esta tela.',
  'pay.wait': 'Aguardando a confirmação do {who}…',
  'pay.waitSlow':
    'Aguardando a confirmação do {who}. Se aprovar, os diamantes caem sozinhos, mesmo se você fechar esta tela.',
});

/* The club: its card in the shop, and its offer */
registerTexts({
  'clube.see': 'Ver o Clube',
  'clube.discover': 'Conhecer',
  'clube.loading': 'Carregando o Clube…',
  'clube.back': 'Voltar',
  'clube.unavailable': 'O Clube Corvena ainda não está disponível.',
  'clube.kickIos': 'Assinatura de 1 mês',
  'clube.monthly': 'Assinatura mensal',
  'clube.titleHtml': 'Clube<br />Corvena',
  'clube.perMonth': 'por mês',
  'clube.trialStore': '{days} dias grátis para quem nunca assinou, se a loja oferecer',
  'clube.activeUntil': 'Ativo até {date}',
  'clube.activeUntilB': 'Ativo até <b>{date}</b>',
  'clube.trialTag': 'teste grátis',
  'clube.autoRenew': 'renova sozinho',
  'clube.noAutoRenew': 'não renova sozinho',
  'clube.daysLeft': 'faltam {n} dias',
  'clube.daysLeft1': 'falta 1 dia',
  'clube.perkGems': '{gems} diamantes por dia',
  'clube.perkGemsSub': 'Caem quando você entra no jogo. Um resgate por dia, sem acumular dias perdidos.',
  'clube.perkVip': 'VIP incluído',
  'clube.perkVipSub': 'Enquanto o Clube vale, o VIP vem junto. O VIP que você já tem não some: fica para depois.',
  'clube.perkNoAds': 'Sem anúncios',
  'clube.perkNoAdsSub': 'Recompensas de vídeo chegam sem assistir, com os mesmos limites do dia.',
  'clube.perkBox': '+1 container por dia',
  'clube.perkBoxSub':
    'Um container grátis por dia, com o conteúdo à vista. Sem containers no momento, vem o ouro dele.',
  'clube.perkBoxSlot': '+1 container por dia e +1 vaga',
  'clube.perkBoxSlotSub': 'Um container grátis por dia, conteúdo à vista antes de abrir. E uma vaga a mais no pátio.',
  'clube.perkMonth': 'Item exclusivo do mês',
  'clube.perkMonthName': '{name}: só para quem assina neste mês. Fica com você para sempre.',
  'clube.perkMonthSub': 'Um visual novo por mês, só para assinantes. Fica para sempre.',
  'clube.perkBadge': 'Selo CLUBE no nome',
  'clube.perkBadgeSub': 'Aparece no seu nome e no perfil enquanto o Clube estiver ativo.',
  'clube.fair': 'Não dá vantagem na corrida.',
});
// The second argument holds the value behind {gems}, so the number in this line comes from
// CLUB_GEMS in the economy code and not from the words here. The name in braces has to match a key
// of that object. If CLUB_GEMS held 50 gems, the line would read "50 diamantes por dia · VIP
// incluído · item do mês". The perk text clube.perkGems uses the same {gems} but is registered
// above without values, so its number has to come from whoever shows it. The two only agree while
// both draw on the same amount.
registerTexts({ 'clube.cardLine': '{gems} diamantes por dia · VIP incluído · item do mês' }, CLUB_GEMS);

/* Joining it, and the gift of the day */
registerTexts({
  'clube.todayDone': 'Benefícios de hoje já entregues. Volte amanhã.',
  'clube.todayClaim': 'Pegar os benefícios de hoje',
  'clube.claimDone': 'Pronto: +{gems} diamantes{more}.',
  'clube.claimGold': ' e {gold} de ouro',
  'clube.claimYard': ' e {name} no pátio',
  'clube.claimAlready': 'Os benefícios de hoje já tinham sido entregues.',
  'clube.claimFail': 'Não deu agora. Tente de novo.',
  'clube.loginToSub': 'Entrar para assinar',
  'clube.pixPay': 'Pagar {days} dias no Pix',
  'clube.pixRenew': 'Renovar: {days} dias no Pix',
  'clube.pixAdd': 'Somar {days} dias no Pix',
  'clube.pixNote': 'Pagamento único, sem renovação automática. Quando acabar, é só pagar de novo se quiser.',
  'clube.pixAria': 'Pagamento no Pix',
  'clube.pixOf': 'Pix de <b>{value}</b>',
  'clube.qrAlt': 'QR code do Pix',
  'clube.pixCopyAria': 'Pix copia e cola',
  'clube.pixCopy': 'Copiar código Pix',
  'clube.copied': 'Código copiado',
  'clube.pixWait': 'Aguardando o pagamento. O Clube libera sozinho assim que o Pix cair.',
  'clube.pixPaid': 'Pix recebido! Seu Clube Corvena está ativo.',
  'clube.pixDown': 'O Pix está fora do ar agora. Tente daqui a pouco.',
  'clube.pixFail': 'Não foi possível gerar o Pix.',
});

/* The club in the app stores */
registerTexts({
  'clube.renewFor': 'Renovar por {price}',
  'clube.renewLater': 'Dá para renovar quando faltarem {days} dias ou menos.',
  'clube.subFor': 'Assinar por {price}/mês',
  'clube.autoNoteIos': 'Renova automaticamente, cancele quando quiser nos Ajustes da Apple.',
  'clube.noSub': 'A assinatura ainda não está disponível na {store} neste aparelho.',
  'clube.manage': 'Gerenciar ou cancelar na {store}',
  'clube.restore': 'Restaurar compras',
  'clube.opening': 'Abrindo a loja…',
  'clube.welcome': 'Bem-vindo ao Clube Corvena! Os benefícios de hoje já estão liberados.',
  'clube.toastActive': '<strong>Clube Corvena ativo</strong> · bem-vindo!',
  'clube.pending': 'Assinatura pendente na loja. O Clube libera assim que for aprovada.',
  'clube.storeFail': 'Não foi possível abrir a loja.',
  'clube.failDone': 'Não foi possível concluir.',
  'clube.storeDown': 'A loja não está disponível agora.',
  'clube.restored': 'Assinatura restaurada. O Clube está ativo nesta conta.',
  'clube.restoreNone': 'Nenhuma assinatura ativa encontrada nesta conta da loja.',
  'clube.restoreFail': 'Não foi possível restaurar.',
});

/* The club's terms */
registerTexts({
  'clube.termsLink': 'Termos de uso',
  'clube.termsEula': 'Termos de Uso (EULA)',
  'clube.minors': 'Menor de 18 anos: peça a um responsável antes de assinar.',
  'clube.legalSite':
    'Clube Corvena, {price} por {days} dias no Pix. Não renova sozinho e não guarda dado de pagamento. Os benefícios valem só enquanto o Clube estiver ativo; o que você já recebeu (diamantes, containers e itens do mês) continua com você.',
  'clube.legalStore':
    'Clube Corvena, assinatura mensal de {price} por mês, cobrada {acct} quando você confirma. Renova sozinha todo mês pelo mesmo preço, a menos que seja cancelada pelo menos 24 horas antes do fim do período.{trial} Cancele quando quiser no {where}. Ao cancelar, o Clube vale até o fim do período pago.',
  'clube.legalTrial':
    'Com teste grátis, a cobrança só começa quando o teste acaba; cancele antes disso para não pagar.',
  'clube.legalTrialIos': 'Ao assinar durante o teste, o que sobrou do teste é perdido.',
  'clube.acctApple': 'na sua conta Apple',
  'clube.acctGoogle': 'na sua conta Google',
  'clube.whereIos': 'Ajustes do iPhone, toque no seu nome e depois em Assinaturas',
  'clube.wherePlay': 'app da Google Play, em Pagamentos e assinaturas, Assinaturas',
});
// These texts sell a fixed stretch of days, and CLUB_TERM carries that length for {days}. The
// legal text names {days} twice, once for what is bought and once for what an early renewal adds,
// so one source keeps the two promises equal. {price} and {acct} are left for the code that shows
// the text; clube.acctApple and clube.acctGoogle are worded to fit the {acct} gap. The 30 in the
// keys is only part of a name: another term changes the words but not the keys. The Pix texts
// above also use {days}, but are registered without this object.
registerTexts(
  {
    'clube.kick30': '{days} dias, sem renovação automática',
    'clube.per30': 'por {days} dias',
    'clube.buy30': 'Comprar {days} dias por {price}',
    'clube.legalStore30':
      'Clube Corvena, {price} por {days} dias, cobrado {acct} quando você confirma. Sem renovação automática: nunca cobra de novo sozinho. Quando estiver acabando, é só renovar se quiser; renovar antes do fim soma mais {days} dias. Os dias ficam na sua conta do Corvena e valem em qualquer aparelho em que você entrar com ela.',
  },
  CLUB_TERM,
);
