// What a volunteer of Support agrees to. Whatever the team adds later makes a new version, which all must accept anew.
import type { SuporteTerms } from '@/social/staff/staffRecords';
import type { BackEnd } from '../../../BackEnd';
import { storedValue, storeValue } from '../../../store/storedValues';

const ADDED = 'supportTerms';

const TERMS: Omit<SuporteTerms, 'v'> = {
  title: 'Termos do cargo de Suporte',
  intro: 'O Suporte ajuda a manter a conversa boa para todo mundo. É voluntário, e você sai quando quiser.',
  sections: [
    {
      h: 'O que você faz',
      p: [
        'Lê as denúncias com a conversa em volta, e os relatos de bugs e ideias.',
        'Silencia no chat ou na voz do online, por até 24 horas, quem ofende, assedia, pede contato ou aplica golpe.',
        'Sugere a suspensão de quem insiste. Quem decide é a equipe.',
      ],
    },
    {
      h: 'O que você não faz',
      p: [
        'Não usa o cargo em briga pessoal, nem para ajudar amigos ou o seu clã.',
        'Não pune por jogar bem, por opinião ou por reclamar do jogo.',
        'Não promete prêmio, desconto, cargo ou resposta em nome da equipe.',
      ],
    },
    {
      h: 'Sigilo e segurança',
      p: [
        'O que você lê aqui fica aqui: nada de print, repasse ou comentário fora do painel.',
        'Nunca peça nem guarde telefone, endereço, escola, idade, foto ou senha de ninguém.',
        'Risco para uma criança ou ameaça séria: marque a denúncia e avise a equipe na hora.',
      ],
    },
    {
      h: 'Registro e fim do cargo',
      p: [
        'Tudo o que você faz fica registrado com o seu nome, e a equipe lê.',
        'O cargo não é emprego e não tem pagamento. Ele pausa enquanto você estiver silenciado ou suspenso.',
        'A equipe pode encerrar o cargo a qualquer momento, e você também.',
      ],
    },
  ],
};

const added = ({ store }: BackEnd): string[] => storedValue<string[]>(store, ADDED) ?? [];

export const termsVersion = (backEnd: BackEnd): number => added(backEnd).length + 1;

export function termsNow(backEnd: BackEnd): SuporteTerms {
  const news = added(backEnd);
  const sections = news.length > 0 ? [...TERMS.sections, { h: 'O que mudou', p: news }] : TERMS.sections;
  return { ...TERMS, v: termsVersion(backEnd), sections };
}

export function addTerm(backEnd: BackEnd, text: string): void {
  storeValue(backEnd.store, ADDED, [...added(backEnd), text]);
}
