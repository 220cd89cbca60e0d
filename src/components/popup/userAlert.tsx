/*
 * Asks the user to confirm something and turns the answer into a promise: confirming resolves it,
 * and cancelling, a suppressed alert or a turn to the help document rejects it. A question with a
 * `key` first looks in storage, and isn't asked if this user has switched it off. The checkbox and
 * the help link are drawn inside the alert and report back through callbacks, so `userAlert` alone
 * settles the promise and writes to storage.
 */
import { useContext, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { openHelpDoc } from '../guide/openHelpDoc';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { AppAlert } from './AppAlert';
import { PopupContext } from './ModalContainer';

export interface UserAlertOptions {
  title?: string;
  message: string;
  confirmBtnTxt?: string;
  /** Lets the user choose not to be asked this again. */
  key?: string;
  /** A help document that the question links to. */
  docId?: string;
  onSuppressed?: () => void;
}

/** The questions that a user can switch off. */
export const UserConfirmKeyMap = {
  SALE_EDIT: { key: 'sale-edit' },
  SALE_ORDER_EDIT: { key: 'sale-order-edit' },
  RECHARGE_EDIT: { key: 'recharge-edit' },
};

/** Resolves when the user confirms. Otherwise rejects, with an error that has nothing to show. */
export async function userAlert(options: UserAlertOptions): Promise<void> {
  const { title, message, confirmBtnTxt, key, docId, onSuppressed } = options;
  // Holds the user as well, so that one who switches a question off doesn't do so for others on
  // the device: `sale-edit` for user 7 gives `dontAsk-sale-edit-7`.
  const storageKey = `dontAsk-${key}-${stores.commonStore?.userId}`;
  // If the reading fails, the question is asked, as asking once too often does less harm than
  // going on unasked.
  if (key && (await AppStorage.load({ key: storageKey }).catch(() => false))) return;

  // Set by the checkbox but used on confirming alone, so ticking it and then cancelling stores
  // nothing. Without a `key` there is no checkbox, and it stays false.
  let isLastTime = false;
  await new Promise<void>((resolve, reject) => {
    const decline = () => reject(new Error(''));
    const confirm = () => {
      if (isLastTime) AppStorage.save({ key: storageKey, data: true });
      resolve();
    };
    AppAlert.alert(
      title || t('hint'),
      message,
      [
        { text: t('cancel'), onPress: decline },
        { text: confirmBtnTxt || t('confirm'), onPress: confirm },
      ],
      {
        // No button can be pressed on an alert that isn't shown or was taken away, so without
        // `decline` the caller would wait forever.
        onSuppressed() {
          onSuppressed?.();
          decline();
        },
        renderContent: () =>
          (key || docId) && (
            <View style={styles.extras}>
              {!!key && (
                <DontAskAgain
                  onChange={(isChecked) => {
                    isLastTime = isChecked;
                  }}
                />
              )}
              {!!docId && hasMakerPages() && <HelpLink docId={docId} onOpen={decline} />}
            </View>
          ),
      },
    );
  });
}

function DontAskAgain({ onChange }: { onChange: (isChecked: boolean) => void }) {
  const captions = withPropsStyles(useTheme(), getCaptions);
  const [isChecked, setChecked] = useState(false);
  return (
    <Pressable
      role="checkbox"
      aria-checked={isChecked}
      style={styles.row}
      onPress={() => {
        // Both calls use the value of the same render, so what is drawn and what `userAlert`
        // remembers stay equal.
        setChecked(!isChecked);
        onChange(!isChecked);
      }}
    >
      <Tick isOn={isChecked} />
      <Text style={captions.plain}>{t('dontAskAgain')}</Text>
    </Pressable>
  );
}

interface HelpLinkProps {
  docId: string;
  onOpen: () => void;
}

/** The page opens beneath pop-ups, so the question goes first; it can be asked again afterwards. */
function HelpLink({ docId, onOpen }: HelpLinkProps) {
  const captions = withPropsStyles(useTheme(), getCaptions);
  // Belongs to the alert around the link, so the link has to be drawn inside one to have something
  // to close.
  const popup = useContext(PopupContext);
  return (
    <Pressable
      role="link"
      onPress={async () => {
        // Awaited, so that the alert is gone before the page opens. The promise is then rejected
        // by hand, as no button was pressed.
        await popup.close();
        onOpen();
        openHelpDoc(docId);
      }}
    >
      <Text style={captions.link}>{t('helpDoc')}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  extras: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    paddingBottom: 20,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});

function getCaptions(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    plain: text.body,
    link: { ...text.body, color: colors.qk_blueColor },
  });
}
