import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { Dimensions, type View } from 'react-native';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { interactions } from '../../platform/interactions';
import { measureInWindow, type WindowFrame } from '../../platform/measureInWindow';
import type { FilterBarModel } from './FilterBarModel';

interface PaneViewport {
  ref: { current: View | null };
  getRevision(): number;
}

/** What a filter bar asks of the pane that it stands in. */
export interface FilterBarHost {
  /** The pane is shown and in front, so the bar may open, measure and take taps. */
  canMeasure(): boolean;
  /** The screen still belongs to the current session. */
  valid(): boolean;
  isRetired(): boolean;
  read(): {
    pane?: { width?: number; height?: number; paneViewport?: PaneViewport };
    window: { width: number; height: number };
    insets?: unknown;
  };
  subscribe(listener: () => void): () => void;
}

/** Where no panes are, the drop-down is laid out against the whole window. */
export const windowHost: FilterBarHost = {
  canMeasure: () => true,
  valid: () => true,
  isRetired: () => false,
  read: () => ({ window: Dimensions.get('window') }),
  subscribe(listener) {
    const subscription = Dimensions.addEventListener('change', listener);
    return () => subscription.remove();
  },
};

export interface DropDownRect {
  x: number;
  width: number;
  top: number;
  bottom: number;
}

export interface FilterBarOwner {
  host: FilterBarHost | null | undefined;
  /** "pane" makes drop-downs as wide as the pane. */
  anchorMode?: 'pane';
  // biome-ignore lint/suspicious/noExplicitAny: the navigation of any screen
  navigation?: { navigate(name: string, params?: any): void };
  onUpdateFilterParam?: (item: FilterBarModel) => void;
}

/** An opened drop-down, or the visit to the screen that chooses goods classes. */
class Opening {
  rect?: DropDownRect;
  /** The measurement that gave the area. */
  rectEpoch?: number;
  isClosed = false;
  signature?: string;
  measureEpoch = 0;
  readonly isSelector: boolean;
  stopListening?: () => void;

  constructor(
    readonly item: FilterBarModel,
    readonly host: FilterBarHost,
    readonly intent: number,
    readonly onUpdate: FilterBarOwner['onUpdateFilterParam'],
  ) {
    this.isSelector = isClassSelector(item);
    makeAutoObservable(this, {
      item: false,
      host: false,
      onUpdate: false,
      rect: observableRef,
      stopListening: false,
    });
  }
}

/**
 * What the filter bar has open. Panes move, hide and end while a drop-down stands open, and
 * measurements answer late: every step asks again whether it still speaks of the current one.
 */
export class FilterBarMenu {
  opening?: Opening;
  bar: View | null = null;
  owner: FilterBarOwner = { host: null };
  private isMounted = false;
  private intent = 0;
  private layouts = 0;
  private boundHost?: FilterBarHost | null;
  private unbind?: () => void;

  constructor() {
    makeAutoObservable<FilterBarMenu, 'isMounted' | 'boundHost' | 'unbind' | 'intent' | 'layouts'>(
      this,
      {
        opening: observableRef,
        bar: false,
        owner: false,
        isMounted: false,
        boundHost: false,
        unbind: false,
        intent: false,
        layouts: false,
        isInteractive: false,
      },
    );
  }

  mount() {
    this.isMounted = true;
  }

  unmount() {
    this.hide();
    this.unbind?.();
    this.unbind = undefined;
    this.boundHost = undefined;
    this.isMounted = false;
  }

  bindHost(host: FilterBarHost | null | undefined) {
    if (this.boundHost === host) return;
    this.unbind?.();
    this.boundHost = host;
    this.hide();
    this.unbind = host?.subscribe(() => this.reconcile());
  }

  handleLayout() {
    this.layouts += 1;
    this.reconcile();
  }

  /** Opens an item; a second tap on an open one closes it. */
  show(item: FilterBarModel, host = this.owner.host) {
    if (!this.isMounted || !host || host !== this.owner.host || !host.canMeasure()) return;
    const open = this.opening;
    const isAgain = open?.item.key === item.key;
    this.intent += 1;
    this.hide();
    // Left without a choice, the class selector opens again at the first tap on a phone.
    if (isAgain && !(open?.isSelector && host === windowHost)) return;

    const opening = new Opening(item, host, this.intent, this.owner.onUpdateFilterParam);
    if (opening.isSelector) {
      if (this.owner.navigation) this.openSelector(opening);
      return;
    }
    const close = () => this.close(opening);
    opening.stopListening = EventBus.on(EventTypes.HIDE_FILTER_BAR, close);
    this.open(opening);
    this.reconcile();
  }

  hide() {
    if (this.opening) this.close(this.opening);
  }

  /** Whether the drop-down lies where it belongs and takes taps. */
  isInteractive(opening: Opening): boolean {
    return (
      this.canMeasure(opening) &&
      opening.rectEpoch === opening.measureEpoch &&
      opening.signature === this.signatureOf(opening.host)
    );
  }

  /** Takes a choice over: writes it, closes, tells the screen and runs `after`. */
  finish(opening: Opening, change: () => void, after?: () => void) {
    const canTake = opening.isSelector ? this.isValid(opening) : this.isInteractive(opening);
    if (!canTake) return;
    const { item } = opening;
    change();
    const staysMarked = item.type !== 'date';
    this.close(opening, staysMarked);
    const isCurrent = () =>
      this.isMounted &&
      this.intent === opening.intent &&
      !this.opening &&
      this.owner.host === opening.host &&
      opening.host.valid();
    if (isCurrent()) {
      opening.onUpdate?.(item);
      if (isCurrent()) after?.();
    }
    if (staysMarked && this.opening?.item !== item) item.isActiveItem = false;
  }

  private open(opening: Opening) {
    this.opening = opening;
    opening.item.isActiveItem = true;
  }

  private close(opening: Opening, keepMark = false) {
    if (opening.isClosed) return;
    opening.isClosed = true;
    opening.measureEpoch += 1;
    opening.stopListening?.();
    if (this.opening === opening) this.opening = undefined;
    if (!keepMark) opening.item.isActiveItem = false;
  }

  private openSelector(opening: Opening) {
    this.open(opening);
    const { item } = opening;
    const keys = String(item.currentSelectedKey ?? '');
    this.owner.navigation?.navigate('ClassSelectonScreen', {
      onlySelect: true,
      supportMultiSelect: true,
      defaultSelectIds: keys ? keys.split(',').map(Number) : [-1],
      onMultiSel: (classes: ChosenClass[]) => {
        if (!this.isValid(opening)) return;
        interactions.after(() =>
          runInAction(() => this.finish(opening, () => writeClasses(item, classes))),
        );
      },
    });
  }

  private async reconcile() {
    const { opening } = this;
    if (!opening || !this.owns(opening)) return;
    const { host } = opening;
    if (host.isRetired()) {
      this.close(opening);
      return;
    }
    if (opening.isSelector) return;
    if (!this.canMeasure(opening)) {
      opening.measureEpoch += 1;
      opening.signature = undefined;
      return;
    }
    const signature = this.signatureOf(host);
    if (signature === opening.signature || !this.bar) return;
    opening.signature = signature;
    opening.measureEpoch += 1;
    const epoch = opening.measureEpoch;

    const pane = host.read().pane?.paneViewport?.ref.current;
    const frame = await measureInWindow(this.bar);
    const area = pane ? await measureInWindow(pane) : undefined;
    if (
      !this.canMeasure(opening) ||
      opening.measureEpoch !== epoch ||
      this.signatureOf(host) !== signature ||
      host.read().pane?.paneViewport?.ref.current !== pane
    ) {
      return;
    }
    runInAction(() => {
      if (!frame || (pane && !area)) {
        opening.signature = undefined;
        return;
      }
      const { height } = host.read().window;
      opening.rect = dropDownRect(frame, area, height, this.owner.anchorMode);
      opening.rectEpoch = epoch;
    });
  }

  private owns(opening: Opening): boolean {
    return (
      this.isMounted &&
      this.opening === opening &&
      !opening.isClosed &&
      this.owner.host === opening.host
    );
  }

  private isValid(opening: Opening): boolean {
    return this.owns(opening) && opening.host.valid();
  }

  private canMeasure(opening: Opening): boolean {
    return this.isValid(opening) && opening.host.canMeasure();
  }

  /** Changes whenever the pane, the window or the bar may lie elsewhere. */
  private signatureOf(host: FilterBarHost): string {
    const { pane, window, insets } = host.read();
    return JSON.stringify([
      pane?.width,
      pane?.height,
      pane?.paneViewport?.getRevision(),
      window.width,
      window.height,
      insets,
      this.layouts,
    ]);
  }
}

/** The space below the bar, kept inside the pane. */
export function dropDownRect(
  bar: WindowFrame,
  pane: WindowFrame | undefined,
  windowHeight: number,
  anchorMode?: 'pane',
): DropDownRect {
  const top = bar.y + bar.height;
  if (!pane) return { x: bar.x, width: bar.width, top, bottom: windowHeight };
  const bottom = Math.min(windowHeight, pane.y + pane.height);
  if (anchorMode === 'pane') return { x: pane.x, width: pane.width, top, bottom };
  const width = Math.min(bar.width, pane.width);
  const x = Math.max(pane.x, Math.min(bar.x, pane.x + pane.width - width));
  return { x, width, top, bottom };
}

interface ChosenClass {
  id?: string | number;
  title?: string;
}

function isClassSelector({ key, type, enableMulti }: FilterBarModel): boolean {
  return key === 'class' && type === 'mutil' && enableMulti;
}

function writeClasses(item: FilterBarModel, classes: ChosenClass[]) {
  const chosen = classes?.length ? classes : [{}];
  item.currentSelectedKey = chosen
    .map(({ id }) => (id === undefined || Number(id) === -1 ? '' : id))
    .join(',');
  item.displayName = chosen.map(({ title }) => title || t('allClass')).join(',');
}
