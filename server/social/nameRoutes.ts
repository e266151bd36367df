// A player's choice of name tags and of a flag.
import * as v from 'valibot';
import { COUNTRY_WAIT, validCountry } from '@/account/names/countryCodes';
import { chosenShow, MAX_SHOWN_TAGS, ownedTags } from '@/account/tags/nameLine';
import { layChanges } from '@/base/layChanges';
import { isVip } from '../account/accounts';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { DAY_MS } from '../time/calendar';
import { nameChoicesOf, saveNameChoices } from './nameChoices';
import { nameFields } from './nameLines';

const reason = defineReasons({
  'tags.notOwned': 'Você só pode mostrar as tags que tem.',
  'country.bad': 'País inválido.',
  'country.wait': 'Você trocou de país há pouco. Espere para trocar de novo.',
});

/** An emblem may be left on by somebody who has no right to it: it shows only while the right lasts. */
const CHOICE = v.object({
  tags: v.pipe(v.array(text(16)), v.maxLength(MAX_SHOWN_TAGS)),
  pod: v.boolean(),
  gold: v.boolean(),
  title: v.boolean(),
  crown: v.optional(v.boolean(), true),
});

export const nameRoutes = {
  'POST /api/nametags': route({
    body: v.union([v.object({ reset: v.literal(true) }), v.object({ ...CHOICE.entries, was: v.optional(CHOICE) })]),
    answersUser: true,
    handle({ backEnd, account, body }) {
      if ('reset' in body) {
        saveNameChoices(backEnd, account.id, { show: null });
        return {};
      }
      const { was, ...sent } = body;
      const player = { ...nameFields(backEnd, account), vip: isVip(backEnd, account) };
      const owned = ownedTags(player);
      if (sent.tags.some((id) => !owned.includes(id))) throw refuse(reason('tags.notOwned'), { status: 403 });
      const show = was ? layChanges(chosenShow(player), was, sent) : sent;
      const tags = [...new Set(show.tags)].filter((id) => owned.includes(id));
      saveNameChoices(backEnd, account.id, { show: { ...show, tags } });
      return {};
    },
  }),

  /** The empty code hides the flag. That is free, and so is showing the home country again. */
  'POST /api/country': route({
    body: v.object({ cc: text(8) }),
    answersUser: true,
    handle({ backEnd, account, body, now }) {
      const cc = validCountry(body.cc);
      if (body.cc && !cc) throw refuse(reason('country.bad'), { code: 'cc_bad' });
      const { ccLast, ccNext } = nameChoicesOf(backEnd, account.id);
      const moves = cc !== '' && cc !== ccLast;
      if (moves && now < ccNext) throw refuse(reason('country.wait'), { status: 409, code: 'cc_wait', next: ccNext });
      saveNameChoices(
        backEnd,
        account.id,
        moves ? { cc, ccLast: cc, ccNext: now + COUNTRY_WAIT.days * DAY_MS } : { cc },
      );
      return {};
    },
  }),
};
