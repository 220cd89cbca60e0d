import { t } from '../../core/texts/i18n';

type Message = string | ((value: string, rule: InputRule) => string);

interface CheckResult {
  valid?: boolean;
  message?: Message;
}

export interface InputRule {
  validator?: (value: string, rule: InputRule) => CheckResult | Promise<CheckResult>;
  /** Counts only without a validator. */
  pattern?: RegExp;
  message?: Message;
  /** Without it an empty value passes. */
  validateEmpty?: boolean;
}

async function check(value: string, rule: InputRule): Promise<CheckResult> {
  if (rule.validator) return rule.validator(value, rule);
  return { valid: !rule.pattern || value.search(rule.pattern) >= 0 };
}

/** What is wrong with a value by the first rule that it breaks, or nothing. */
export async function checkRules(value: string, rules: InputRule[] = []): Promise<string> {
  for (const rule of rules) {
    if (!value && !rule.validateEmpty) continue;
    const { valid, message } = await check(value, rule);
    if (valid) continue;
    const text = message || rule.message || t('inputCheckError');
    return typeof text === 'function' ? text(value, rule) : text;
  }
  return '';
}
