import { customerPage } from './customerPage';

/** Where posters of flash sales lead. */
export const mallPath = '/web/vip';

export const mallPage = () =>
  customerPage(
    '网上商城',
    '<header><h1>网上商城</h1><p>网上商城尚未开通，暂时不能在线购买，请到店咨询。</p></header>',
  );
