import { when } from 'mobx';
import { createRef, type ReactElement } from 'react';
import { t } from '../../core/texts/i18n';
import { ErrorBoundary } from '../../navigation/ErrorBoundary';
import { whenPageCloses } from '../../navigation/whenPageCloses';
import { overlay } from '../../platform/overlay';
import { ModalContainer, type ModalContainerProps, type ModalHandle } from './ModalContainer';
import { Toast } from './Toast';

export interface PopupOptions extends Omit<ModalContainerProps, 'children' | 'ref'> {
  /** Closes an open pop-up of the same component first. Alerts always stack. */
  unique?: boolean;
  modalType?: 'alert';
  /**
   * It closes with the page over which it opened. A question may be asked on the way to the next page,
   * and belongs to the session; a message can still be read after a logout.
   */
  belongsTo?: 'page' | 'session' | 'nobody';
  /** What a question is about. It closes once this no longer holds, such as when all is saved. */
  askedWhile?: () => boolean;
  /** It closed by itself, so that nobody will answer it. */
  onAbandoned?: () => void;
}

interface Popup extends ModalHandle {
  type: unknown;
  /** It closes, and nobody will answer it. */
  abandon(): Promise<void>;
}

let openPopups: Popup[] = [];
let shown = 0;

/** Shows an element in a new pop-up above everything. */
function show(element: ReactElement, options: PopupOptions = {}): ModalHandle {
  const { unique, modalType, belongsTo = 'page', askedWhile, onAbandoned, ...others } = options;
  const { onModalDidHidden, ...containerProps } = others;
  if (unique && modalType !== 'alert') {
    for (const other of openPopups) if (other.type === element.type) other.close();
  }

  const container = createRef<ModalHandle>();
  let isGone = false;
  let stopWaiting: (() => void) | undefined;
  const abandon = () => popup.close().then(onAbandoned);
  const popup: Popup = {
    type: element.type,
    abandon,
    async close() {
      leaveStack();
      if (container.current) await container.current.close();
      else finish();
    },
  };
  function leaveStack() {
    openPopups = openPopups.filter((other) => other !== popup);
  }
  function finish() {
    if (isGone) return;
    isGone = true;
    stopWatching?.();
    stopWaiting?.();
    leaveStack();
    layer.destroy();
    onModalDidHidden?.();
  }
  const fail = ({ message }: Error) => {
    Toast.show(t('drawingFailed', { message }));
    abandon();
  };
  const stopWatching = belongsTo === 'nobody' ? undefined : whenPageCloses(abandon, belongsTo);
  const layer = overlay.create(
    <ModalContainer ref={container} {...containerProps} onModalDidHidden={finish}>
      <ErrorBoundary onError={fail}>{element}</ErrorBoundary>
    </ModalContainer>,
  );
  openPopups = [...openPopups, popup];
  shown += 1;
  stopWaiting = askedWhile && when(() => !askedWhile(), abandon);
  return popup;
}

/** Closes the newest open pop-up and settles when it has gone. */
async function hide(): Promise<void> {
  await openPopups.at(-1)?.abandon();
}

/** How many are open, and how many have been shown so far. */
const count = () => ({ open: openPopups.length, shown });

const isOpen = (popup?: ModalHandle) => openPopups.some((other) => other === popup);

export const PopupHost = { show, hide, count, isOpen, ModalContainer };
