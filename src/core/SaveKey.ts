import { stores } from './stores';

/**
 * Names a save to the server, which stores the same key only once. A repetition after a lost answer
 * keeps the key; a changed content is another save.
 */
export class SaveKey {
  private content = '';
  private key = '';

  for(form: unknown) {
    const content = JSON.stringify(form);
    if (content !== this.content || !this.key) {
      this.content = content;
      this.key = ['Quillo', stores.userStore.user?.deviceNo, Date.now()].join(' ');
    }
    return this.key;
  }

  /** After the save was accepted: the same content may then be meant as another one. */
  done() {
    this.key = '';
  }
}
