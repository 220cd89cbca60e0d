import { stores } from '../core/stores';
import type { Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';

export interface AutoStopSetting {
  flag?: number;
  marketDay?: number;
  stockZeroDay?: number;
}

export interface ClearingRequirement {
  requireds?: string[];
  selected?: boolean;
}

/** Something that can be cleared. */
export interface ClearingOption extends ClearingRequirement {
  code: string;
  name: string;
  subOpts?: ClearingRequirement[];
  /** It is always cleared. */
  mustCheck?: boolean;
}

const saveRuleSet = operation('vx-dres-saveRuleSetConfig');

/** The unit's rules for the codes of its goods, and the clearing of its data. */
export const ruleSetApi = {
  fetchBarCodeRule: operation('vx-dres-fetchRuleSetConfig'),
  saveBarCodeRule: (rule: unknown) => saveRuleSet({ jsonParam: { rule } }),
  saveBarCodeAutoProduce: (fields: Params) => saveRuleSet(fields),
  fetchBarCodeAutoProduce: operation<{ configedRule: { styleUseBarcode?: unknown } }>(
    'vx-dres-fetchSimpleRuleSetConfig',
  ),
  fetchMatAutoDisableSetting: operation<AutoStopSetting>('vx-dres-autoStop-get'),
  saveMatAutoDisableSetting: operation('vx-dres-autoStop-save'),
  sendSMSCode: operation('vx-mdm-sendCode'),
  clearData: operation('vx-qtr2-unit-carryUnit'),
  clearDataCarryOptions: operation<Rows<ClearingOption>>('vx-qtr2-unit-carryOpts'),
  sendVerifyCodeToBoss: operation<{ val: string; note?: string }>(
    'vx-qtr2-unit-sendVerifyCodeToBoss',
  ),
};

/** Whether new styles get barcodes by themselves. */
export async function loadBarCodeAutoProduce(): Promise<boolean> {
  const { data } = await ruleSetApi.fetchBarCodeAutoProduce();
  return data.configedRule.styleUseBarcode === 1;
}

export const saveBarCodeAutoProduce = (on: boolean) =>
  ruleSetApi.saveBarCodeAutoProduce({
    jsonParam: { styleUseBarcode: on ? 1 : 0, unitId: stores.commonStore.unitId },
  });
