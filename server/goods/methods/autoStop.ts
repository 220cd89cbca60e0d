import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import '../autoStop';
import { allow } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { saveSetting, setting } from '../../core/records/record';

const save: HandlerOf<'vx-dres-autoStop-save'> = ({ flag, marketDay, stockZeroDay }, session) => {
  const isOn = Number(flag) === 1;
  if (!isOn) return saveSetting('autoStop')({ flag: 0 }, session);
  const days = { marketDay: Number(marketDay), stockZeroDay: Number(stockZeroDay) };
  if (!(days.marketDay > 0) || !(days.stockZeroDay >= 0)) refuse('天数不正确');
  return saveSetting('autoStop')({ flag: 1, ...days }, session);
};

export default {
  'vx-dres-autoStop-get': setting('autoStop', { flag: 0, marketDay: 30, stockZeroDay: 0 }),
  'vx-dres-autoStop-save': allow(Features.funcSetting.setting, save),
} satisfies Handlers;
