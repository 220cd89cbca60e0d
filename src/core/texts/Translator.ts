import { createAtom } from 'mobx';
import { pluralForm } from './pluralForm';

export type Texts = Record<string, string>;

/**
 * Gives the text of a key in the current language, and in the default one where it has none. A text has
 * places for values, "%{num}", and words that go by a number: "%{num:coupon|coupons}".
 */
export class Translator {
  private tables: Record<string, Texts> = {};
  private current: string;
  private localeAtom = createAtom('locale');

  constructor(
    readonly defaultLocale: string,
    texts: Texts,
  ) {
    this.current = defaultLocale;
    this.store({ [defaultLocale]: texts });
  }

  get locale() {
    this.localeAtom.reportObserved();
    return this.current;
  }

  set locale(code: string) {
    this.current = code;
    this.localeAtom.reportChanged();
  }

  has(code: string) {
    return Object.hasOwn(this.tables, code);
  }

  store(tables: Record<string, Texts>) {
    this.tables = { ...this.tables, ...tables };
  }

  t(key: string, params?: Record<string, unknown>): string {
    const text = this.tables[this.locale]?.[key] ?? this.tables[this.defaultLocale][key] ?? key;
    if (!params) return text;
    return text.replace(/%\{(\w+)(?::([^}]*))?\}/g, (_, name, forms) =>
      forms ? pluralForm(forms, params[name], this.locale) : String(params[name] ?? ''),
    );
  }
}
