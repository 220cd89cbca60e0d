/*
 * Keeps the sheets that are open, by name and in order of opening, each on an overlay layer of its
 * own. The back key, the closing of a page and callers all end in `hide`, which takes the sheet
 * out of the map and then destroys its layer.
 */
import { type ReactElement, useEffect, useRef } from 'react';
import { KeyboardAvoidingView, StyleSheet, View } from 'react-native';
import { whenPageCloses } from '../../navigation/whenPageCloses';
import { keepKeysIn } from '../../platform/dialogKeys';
import { nameDialog } from '../../platform/nameDialog';
import { type OverlayHandle, overlay } from '../../platform/overlay';
import { CustomKeyboardToolbar } from '../form/CustomKeyboardToolbar';
import { BackPress } from './BackPress';

interface SheetConfig {
  /** Names the sheet: only one of a name is open. */
  key: string;
  position: 'bottom';
}

/**
 * One for the whole app, made at first use, so that all callers of `shared` see the same order.
 */
let instance: ModalManager | undefined;

/** Sheets at the lower edge of the screen, which only their own controls and the back key close. */
export class ModalManager {
  /** The open sheets, the newest last. */
  readonly siblings = new Map<string, OverlayHandle>();

  static shared(): ModalManager {
    instance ??= new ModalManager();
    return instance;
  }

  show(element: ReactElement, { key }: SheetConfig): string {
    // Besides closing the old sheet, this frees its place: a `Map` leaves an overwritten key where
    // it was, and the new sheet wouldn't count as the newest.
    this.hide(key);
    const layer = overlay.create(
      <ModalContainerView onBack={() => this.hide(key)}>{element}</ModalContainerView>,
    );
    const stopWatching = whenPageCloses(() => this.hide(key));
    this.siblings.set(key, {
      update: layer.update,
      // Without the end of the watching, the page of a closed sheet could later close another
      // sheet that reuses the name.
      destroy() {
        stopWatching();
        layer.destroy();
      },
    });
    return key;
  }

  /** Closes the sheet of that name, or the newest. */
  hide(key = [...this.siblings.keys()].at(-1)) {
    // With none open, the default is `undefined` too.
    if (key === undefined) return;
    const sheet = this.siblings.get(key);
    this.siblings.delete(key);
    sheet?.destroy();
  }
}

function ModalContainerView({ children, onBack }: { children: ReactElement; onBack: () => void }) {
  const dialog = useRef<View>(null);
  useEffect(() => nameDialog(dialog.current), []);
  useEffect(() => keepKeysIn(dialog.current), []);
  return (
    <KeyboardAvoidingView behavior="padding" style={styles.screen}>
      <BackPress onBack={onBack} />
      <View ref={dialog} role="dialog" aria-modal style={styles.sheet}>
        {children}
      </View>
      <CustomKeyboardToolbar />
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  screen: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'flex-end',
    alignItems: 'center',
    backgroundColor: '#0000007F',
  },
  sheet: { width: '100%', maxWidth: 640 },
});
