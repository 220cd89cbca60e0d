/*
 * Keeps the words and the one being typed as observable state, and reports each new list through
 * `onChange`. `begin` registers `add` with `editingWith` and `end` withdraws it, so a typed word
 * is added whether the field is left or `endEditing` comes first.
 */
import { makeAutoObservable } from 'mobx';
import { editingWith } from '../../components/form/endEditing';

/** Words that are typed one by one. One that was typed, but not added, counts when its field is left. */
export class KeywordEdit {
  typed = '';
  private withdraw?: () => void;

  constructor(
    public words: readonly string[],
    public maxCount: number,
    public onChange: (words: string[]) => void,
  ) {
    makeAutoObservable<KeywordEdit, 'withdraw'>(
      this,
      { withdraw: false, onChange: false, maxCount: false },
      { autoBind: true },
    );
  }

  get isFull() {
    return this.words.length >= this.maxCount;
  }

  begin() {
    // `add` can be handed over bare because `autoBind` ties it to this object.
    this.withdraw = editingWith(this.add);
  }

  end() {
    this.withdraw?.();
    this.add();
  }

  type(text: string) {
    this.typed = text;
  }

  add() {
    // In a full list the typed text stays in the field.
    if (!this.typed || this.isFull) return;
    const word = this.typed;
    this.typed = '';
    this.set([...this.words, word]);
  }

  remove(index: number) {
    this.set(this.words.filter((_word, place) => place !== index));
  }

  private set(words: string[]) {
    this.words = words;
    this.onChange(words);
  }
}
