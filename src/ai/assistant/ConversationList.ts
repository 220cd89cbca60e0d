/*
 * Keeps the observable list of conversations and joins three sources in it: the server's rows, the
 * pins stored on this device and what was changed here. The sorted getters are derived from one
 * array, which is replaced at a change rather than altered. Renaming and archiving go through
 * change, whose counter tells a running loadConversations that its answer is out of date.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { AssistantApi } from './AssistantApi';
import type { Conversation } from './assistantTypes';

const newestFirst = (a: Conversation, b: Conversation) => b.lastActiveAt - a.lastActiveAt;

/** All conversations that the user has had. */
export class ConversationList {
  /**
   * Observed by reference only: pushing into this array would notify nobody, so assign a new one.
   */
  conversations: Conversation[] = [];
  listError = '';
  /** Counts what was changed here: a list that was asked for before doesn't know it. */
  private changes = 0;

  constructor(private note: (event: string) => void) {
    makeAutoObservable<ConversationList, 'changes' | 'note'>(
      this,
      { conversations: observableRef, changes: false, note: false },
      { autoBind: true },
    );
  }

  get liveConversations() {
    // filter gives a new array, so the sort leaves the observed one as it is. Splitting afterwards
    // keeps the time order in both groups: pinned at 1, unpinned at 5 and pinned at 3 come out as
    // 3, 1, 5.
    const live = this.conversations.filter(({ archived }) => !archived).sort(newestFirst);
    return [...live.filter(({ pinned }) => pinned), ...live.filter(({ pinned }) => !pinned)];
  }

  get archivedConversations() {
    return this.conversations.filter(({ archived }) => archived).sort(newestFirst);
  }

  /**
   * Ignores pins, so it can differ from the first of liveConversations; undefined where no
   * conversation is live.
   */
  get newest() {
    return this.conversations
      .filter(({ archived }) => !archived)
      .sort(newestFirst)
      .at(0);
  }

  find(conversationId: string) {
    return this.conversations.find(({ id }) => id === conversationId);
  }

  async loadConversations(): Promise<void> {
    this.listError = '';
    const { changes } = this;
    try {
      const list = await AssistantApi.conversations();
      const pinned = await this.loadPinned();
      // A change that began or ended while the two loads ran makes their answer stale, so both are
      // asked for again: 4 before and 5 after drops this list.
      if (changes !== this.changes) return await this.loadConversations();
      runInAction(() => {
        const known = new Set(list.map(({ id }) => id));
        // Rows that the server didn't name, such as one just added here, stay ahead of its own.
        const own = this.conversations.filter(({ id }) => !known.has(id));
        const told = list.map((row) => ({ ...row, pinned: pinned.includes(row.id) }));
        this.conversations = [...own, ...told];
      });
    } catch (error) {
      runInAction(() => {
        this.listError = (error as Error).message || t('assistantRequestFailed');
        this.note('conversations failed');
      });
    }
  }

  add(id: string, time: number) {
    const title = t('assistantNewConversation');
    const times = { lastActiveAt: time, createdAt: time };
    const added = { id, title, turnCount: 0, ...times, preview: '', archived: false };
    this.conversations = [added, ...this.conversations];
  }

  patchConversation(conversationId: string, fields: Partial<Conversation>) {
    this.conversations = this.conversations.map((conversation) =>
      conversation.id === conversationId ? { ...conversation, ...fields } : conversation,
    );
  }

  /** Something was said in it: it is the newest one now. */
  bumpConversation(conversationId: string, text: string, time: number, isQuestion = true) {
    // An unknown id gets a row with turnCount 0 first, so a first question makes it 1 and a first
    // answer leaves it 0. Empty text keeps the former preview.
    if (!this.find(conversationId)) this.add(conversationId, time);
    const { preview = '', turnCount = 0 } = this.find(conversationId) ?? {};
    this.patchConversation(conversationId, {
      preview: text || preview,
      lastActiveAt: time,
      turnCount: turnCount + (isQuestion ? 1 : 0),
    });
  }

  async rename(conversationId: string, given: string) {
    const title = given.trim();
    if (!title) return;
    await this.change(conversationId, { title }, AssistantApi.rename(conversationId, title));
    this.note('renamed');
  }

  setArchived(conversationId: string, archived: boolean) {
    const saving = AssistantApi.archive(conversationId, archived);
    return this.change(conversationId, { archived }, saving);
  }

  /** Shows a change at once, and takes it back if the server doesn't do it. */
  private async change(
    conversationId: string,
    fields: { title: string } | { archived: boolean },
    saving: Promise<unknown>,
  ) {
    // Only the field that was changed is put back later, so a preview or time that arrives
    // meanwhile survives.
    const { title, archived } = this.find(conversationId) ?? {};
    this.patchConversation(conversationId, fields);
    this.changes += 1;
    try {
      await saving;
    } catch (error) {
      this.patchConversation(conversationId, 'title' in fields ? { title } : { archived });
      throw error;
    } finally {
      // Counted again at the end, since a list requested while the saving ran may hold the state
      // from before it.
      this.changes += 1;
    }
  }

  /** Each user's own, on this device. */
  private get pinnedKey() {
    const { unitId, userId } = stores.commonStore;
    return ['assistantPinned', unitId, userId].join('-');
  }

  async loadPinned() {
    try {
      return await AppStorage.load<string[]>({ key: this.pinnedKey });
    } catch (error) {
      // Nothing saved yet means no pins. Other errors go on, so togglePin ends before it could
      // overwrite pins that it failed to read.
      if ((error as Error).name === 'NotFoundError') return [];
      throw error;
    }
  }

  async togglePin(conversationId: string) {
    const conversation = this.find(conversationId);
    if (!conversation) return;
    const pinned = !conversation.pinned;
    this.patchConversation(conversationId, { pinned });
    // Those that couldn't be listed stay as they are.
    const unlisted = (await this.loadPinned()).filter((id) => !this.find(id));
    // Read after the await, so it includes the pin just patched. With a and z stored and z not
    // listed, pinning b saves a, b and z.
    const listed = this.conversations.filter((one) => one.pinned).map(({ id }) => id);
    const data = [...listed, ...unlisted];
    await AppStorage.save({ key: this.pinnedKey, data });
    this.note(pinned ? 'pinned' : 'unpinned');
  }
}
