import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { AppAlert } from './AppAlert';

export interface UserAlertOptions {
  title?: string;
  message: string;
  confirmBtnTxt?: string;
  /** Lets the user choose not to be asked this again. */
  key?: string;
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
  const { title, message, confirmBtnTxt, key, onSuppressed } = options;
  const storageKey = `dontAsk-${key}-${stores.commonStore?.userId}`;
  if (key && (await AppStorage.load({ key: storageKey }).catch(() => false))) return;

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
        onSuppressed() {
          onSuppressed?.();
          decline();
        },
        renderContent: key
          ? () => (
              <DontAskAgain
                onChange={(isChecked) => {
                  isLastTime = isChecked;
                }}
              />
            )
          : undefined,
      },
    );
  });
}

function DontAskAgain({ onChange }: { onChange: (isChecked: boolean) => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isChecked, setChecked] = useState(false);
  return (
    <Pressable
      role="checkbox"
      aria-checked={isChecked}
      style={styles.row}
      onPress={() => {
        setChecked(!isChecked);
        onChange(!isChecked);
      }}
    >
      <IconFont
        name={isChecked ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
        size={18}
        color={isChecked ? colors.qk_primaryColor : colors.qk_quatemaryInfoColor}
      />
      <Text style={styles.caption}>{t('dontAskAgain')}</Text>
    </Pressable>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      gap: 8,
      paddingHorizontal: 20,
      paddingBottom: 20,
    },
    caption: { fontSize: 14, color: colors.qk_secondaryInfoColor },
  });
}
