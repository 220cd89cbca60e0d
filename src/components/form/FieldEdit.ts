import { makeAutoObservable, runInAction } from 'mobx';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { amountInField } from '../../core/texts/moneyText';
import { Toast } from '../popup/Toast';
import { editingWith, entries } from './endEditing';
import { KeyboardToolsBarStore } from './KeyboardToolsBarStore';

export interface RefusedText {
  errorMessage: string;
  /** What the field shows instead of the refused text. */
  echoValue?: string | number;
}

export interface FieldEditProps {
  title?: string;
  type?: string;
  value?: string | number | null;
  valSubfix?: string;
  placeholder?: string;
  needRound?: boolean;
  /** Its cents are written as they are elsewhere. */
  isMoney?: boolean;
  clearTextOnFocus?: boolean;
  /** An emptied field is checked as well. */
  clearShouldCheckVal?: boolean;
  showErrorToast?: boolean;
  /** Says why a text can't be taken; nothing for a good one. */
  onValueChangeCheck?: (text: string) => string | RefusedText | null | undefined;
  /** Gets the accepted text when editing ends; may answer a promise. */
  // biome-ignore lint/suspicious/noExplicitAny: callers answer whatever their save answers
  onValueChange?: (text: string) => any;
  /** Hears of each text on the way that can be taken, for a sum beside the field. */
  onType?: (text: string) => void;
  /** The text shown, for devices that keep a draft of both panes. */
  onDuoDraftTextChange?: (text: string) => void;
  onDuoDraftEndEditing?: (committed: boolean) => void;
}

/**
 * The text of a field while it is typed in. It is reported once, when editing ends. A refused
 * text is never reported: the field goes back to its value, since whatever else it showed would be
 * taken for what is saved.
 */
export class FieldEdit {
  text: string;
  isEditing = false;
  refusal?: RefusedText;
  /** What was typed last and not taken, with the reason: who overlooked the message finds it below the field. */
  notTaken?: string = undefined;
  isDuoDevice = false;
  /** Until then the field follows its value, and has nothing to report. */
  private hasTyped = false;
  private withdraw?: () => void;

  constructor(public props: FieldEditProps) {
    this.text = this.textOf(props.value);
    makeAutoObservable<FieldEdit, 'withdraw' | 'hasTyped' | 'isTyping' | 'textOf'>(this, {
      props: false,
      isDuoDevice: false,
      hasTyped: false,
      isTyping: false,
      textOf: false,
      withdraw: false,
    });
  }

  private textOf(value: FieldEditProps['value']) {
    const text = value === undefined || value === null ? '' : String(value);
    return this.props.isMoney ? amountInField(text) : text;
  }

  private get isTyping() {
    return this.isEditing && this.hasTyped;
  }

  /** A new value from outside shows at once, unless the user has typed. */
  follow(value: FieldEditProps['value']) {
    if (this.isTyping || (this.isEditing && this.props.clearTextOnFocus)) return;
    this.text = this.textOf(value);
    this.refusal = undefined;
    this.notTaken = undefined;
    if (this.isEditing) this.showOnToolbar();
  }

  begin() {
    if (this.isEditing) return;
    this.isEditing = true;
    this.hasTyped = false;
    this.withdraw = editingWith(() => this.finish());
    if (this.props.clearTextOnFocus) this.show('');
    this.showOnToolbar();
  }

  change(text: string) {
    this.hasTyped = true;
    this.notTaken = undefined;
    this.refusal = this.check(text);
    this.show(text);
    this.showOnToolbar();
    if (!this.refusal) this.props.onType?.(text);
  }

  async finish() {
    if (!this.isEditing) return;
    this.isEditing = false;
    this.withdraw?.();
    KeyboardToolsBarStore.shared().update('');
    const endDraft = this.isDuoDevice ? this.props.onDuoDraftEndEditing : undefined;
    try {
      const answer = await this.takeOver();
      if (answer?.errorMessage) runInAction(() => this.refuse(answer));
      // What was made of the text may be what stood there before.
      else if (answer?.echoValue !== undefined && !this.isTyping) {
        this.show(this.textOf(answer.echoValue));
      }
      endDraft?.(true);
    } catch (error) {
      endDraft?.(false);
      throw error;
    }
  }

  /** The field has gone: what wasn't taken over until then is dropped. */
  leave() {
    if (!this.isEditing) return;
    this.isEditing = false;
    this.withdraw?.();
    KeyboardToolsBarStore.shared().update('');
  }

  private takeOver() {
    const { props } = this;
    if (props.clearTextOnFocus && this.text === '') {
      this.show(this.textOf(props.value));
      return undefined;
    }
    if (!this.hasTyped) return undefined;
    if (this.refusal) {
      this.refuse(this.refusal);
      return undefined;
    }
    // Keyboards of phones put a blank behind each word that they complete.
    let text = this.text.trim();
    if (this.isDuoDevice && props.type === 'phone') text = text.replace(/\s/g, '');
    if (props.needRound && isNumeric(props.type) && NumberUtl.isNumber(text)) {
      text = String(NumberUtl.toFixed(text, stores.commonStore.priceScale ?? 2));
    }
    this.text = this.textOf(text);
    return props.onValueChange?.(text);
  }

  private refuse({ errorMessage, echoValue }: RefusedText) {
    entries.refusals += 1;
    if (this.props.showErrorToast !== false) Toast.show(errorMessage);
    // A late answer is about the text before this one.
    if (this.isTyping) return;
    if (errorMessage)
      this.notTaken = t('entryNotTaken', { text: this.shownText, reason: errorMessage });
    this.refusal = undefined;
    if (echoValue !== undefined) {
      this.show(this.textOf(echoValue));
      return;
    }
    const value = this.textOf(this.props.value);
    this.refusal = this.check(value);
    this.show(value);
  }

  private show(text: string) {
    this.text = text;
    if (this.isDuoDevice) this.props.onDuoDraftTextChange?.(text);
  }

  private check(text: string): RefusedText | undefined {
    if (text === '' && !this.props.clearShouldCheckVal) return undefined;
    const answer = this.props.onValueChangeCheck?.(text);
    if (!answer) return undefined;
    return typeof answer === 'string' ? { errorMessage: answer } : answer;
  }

  private get shownText() {
    return isNumeric(this.props.type) ? shortFigure(this.text) : this.text;
  }

  private showOnToolbar() {
    const { title, valSubfix, placeholder } = this.props;
    const field = { title, value: this.shownText, unit: valSubfix, placeholder };
    KeyboardToolsBarStore.shared().showField(field);
  }
}

export function isNumeric(type?: string): boolean {
  return type === 'num' || type === 'number';
}
