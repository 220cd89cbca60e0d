/*
 * Reads and saves two barcode settings of their own, the rule and the switch. One save method
 * serves both and goes by whether the form has a rule.
 */
import { Features } from '../../../src/core/rights/Features';
import { type RuleItem, validateRule } from '../../../src/settings/goods/barcodeRule';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { saveSetting, settingOf } from '../../core/records/record';

/** The rule and the switch are saved by the same method, and each leaves the other alone. */
const save: HandlerOf<'vx-dres-saveRuleSetConfig'> = ({ rule, styleUseBarcode }, session) => {
  if (rule) {
    const items = Array.isArray(rule.items) ? (rule.items as RuleItem[]) : [];
    // validateRule gives something back only for a rule that is wrong.
    if (validateRule(items)) refuse('条码规则不正确');
    return saveSetting('barcodeRule')({ items }, session);
  }
  // Both 1 and '1' switch it on; whatever else comes, or nothing at all, switches it off.
  const isOn = Number(styleUseBarcode) === 1;
  return saveSetting('barcodeSwitch')({ styleUseBarcode: isOn ? 1 : 0 }, session);
};

/**
 * Until a switch is saved it reads as on, the same default that newBarcode takes.
 */
export default {
  'vx-dres-fetchRuleSetConfig': (_form, session) => ({ rule: settingOf('barcodeRule', session) }),
  'vx-dres-fetchSimpleRuleSetConfig': (_form, session) => ({
    configedRule: { styleUseBarcode: 1, ...settingOf('barcodeSwitch', session) },
  }),
  'vx-dres-saveRuleSetConfig': allow(Features.funcSetting.setting, save),
} satisfies Handlers;
