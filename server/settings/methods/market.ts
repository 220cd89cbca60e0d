import { randomUUID } from 'node:crypto';
import type { Handlers } from '../../core/forms/handlers';
import { param } from '../../core/params';
import { refuse } from '../../core/people/session';
import { visitorAddress } from '../../core/visitorAddress';

// The app market and the online mall are services of their own. This server says what a
// shop hears that uses none of them.
export default {
  'vx-amkt-openAmkt': () => ({ val: 1 }),
  'vx-amkt-findAllQuickMpAppItem': () => ({ rows: [] }),
  'vx-amkt-loadShopMktInfo': (_form, { origin }) => ({
    token: '',
    amktHost: `${origin}/`,
    amktH5Url: `${origin}/web/amkt`,
  }),
  'vx-amkt-getVipIntegraOpenFlag': () => ({ val: 0 }),
  'vx-amkt-loadVipCardSate': (_form, { unitId }) => ({
    val: param('unit', unitId, 'enable_vip_card') === '1',
  }),
  'vx-amkt-loadVipShopUrl': (_form, session) => ({ val: visitorAddress(session, '/web/vip') }),
  'vx-amkt-getIsAloneDeploy': () => ({ val: 0 }),
  'vx-vas-act-actOpenFlag': () => ({}),
  'vx-vas-manage-getMerchant': () => ({}),
  'vx-rofa-needGenAIDesc': () => ({ val: false }),
  'vx-ss-mall-trustLoginMall': () => refuse('店铺未开通商城', -2001),
  'vx-rofa-common-pushDingTalkNotify': () => ({ val: 1 }),
  'vx-osm-rofa-getH5Url': ({ code }, { origin }) => ({
    val: `${origin}/web${code ? `/${code}` : ''}`,
  }),
  // The pages behind it belong to another service, which knows the caller by such a token.
  'vx-qtr-groupon-trustLogin': () => ({ sessionId: randomUUID() }),
  'vx-config-checkPurchaseShowVideo': () => ({
    showVideoConfig: '',
    needShow: false,
    videoUrl: '',
  }),
  'vx-rofa-getVideoUploadSign': () => ({ val: randomUUID() }),
} satisfies Handlers;
