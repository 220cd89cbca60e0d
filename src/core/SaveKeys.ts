import { SaveKey } from './SaveKey';

/** For a list whose records are each saved on their own: every save keeps its key until it is done. */
export class SaveKeys {
  private readonly keys = new Map<string, SaveKey>();

  save<Reply>(name: string, send: (hashKey: string) => Promise<Reply>): Promise<Reply> {
    const key = this.keys.get(name) ?? new SaveKey();
    this.keys.set(name, key);
    return key.save(send);
  }

  clear() {
    this.keys.clear();
  }
}
