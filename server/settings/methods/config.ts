import { Features } from '../../../src/core/rights/Features';
import { push } from '../../core/background/push';
import type { Handlers } from '../../core/forms/handlers';
import { priceScale, saveParam } from '../../core/params';
import { allow, functionsOf, rolesOf } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { currencyOf } from '../../core/places/currencies';
import { exportRegions } from '../../core/places/regions';
import { records, update } from '../../core/records/record';
import { currenciesIn } from '../../core/texts/currencyIn';
import { spokenNow } from '../../core/texts/say';

/** Shops that began with money without cents get them; amounts that have some keep them, whatever comes later. */
function addCents(session: Session) {
  for (const { id: shopId } of records('shop', {}, session)) {
    if (priceScale({ ...session, shopId }) === 0)
      saveParam('shop', shopId, 'price_scale', '2', session);
  }
}

export default {
  'vx-config-syncUserFuncs': (_form, session) => ({
    rows: functionsOf(session).map((id) => ({ id })),
  }),
  // Of the positions that he holds now, whichever his device remembers.
  'vx-config-syncGeneralFuncs': (_form, session) => ({
    rows: rolesOf(session).flatMap(({ cols = [] }) => cols),
  }),
  'vx-config-syncImageServerUrl': (_form, { origin }) => ({
    val: `${origin}/`,
    docCenterUrl: `${origin}/`,
    docCenterUrls: [`${origin}/`],
  }),
  'vx-config-cs-getChannel': (_form, { origin }) => ({
    type: 'vornex',
    data: { url: `${origin}/web/service` },
  }),
  'vx-config-region-export': exportRegions,
  'vx-rofa-bot-status': () => ({ flag: '0' }),
  'vx-rofa-svip-available': () => ({ available: 1 }),
  'vx-rofa-chain-shop-useChainScore': () => ({ val: false }),

  'vx-config-currency-get': (_form, session) => currencyOf(session),
  // The shop's own comes first: there are many.
  'vx-config-currency-list': (_form, session) => {
    const own = currencyOf(session);
    const others = currenciesIn(spokenNow()).filter(({ abbr }) => abbr !== own.abbr);
    return { rows: [own, ...others] };
  },
  'vx-config-currency-save': allow(Features.funcSetting.setting, ({ abbr }, session) => {
    const chosen = currenciesIn('zh').find((currency) => currency.abbr === abbr);
    if (!chosen) refuse('不支持的货币');
    const isChanged = currencyOf(session).abbr !== abbr;
    update('unit', session.unitId, { currency: abbr }, session);
    if (isChanged && chosen.decimals) addCents(session);
    const { unitId } = session;
    push({ type: 'KZMessageSysParamsUpdate', body: { code: 'currency' } }, { unitId });
    return { val: 1 };
  }),
} satisfies Handlers;
