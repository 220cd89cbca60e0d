import { type ReactNode, useContext, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { Tick } from '../icons/Tick';
import { BackPress } from '../popup/BackPress';
import { PopupContext } from '../popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { setDelayWithType } from './alertRules';

interface Props {
  msgType: number;
  /** Reminders of this type may be put off for a week. */
  canWait?: boolean;
  /** In place of the usual words for that. */
  waitText?: string;
  width?: number;
  /** Gets what closes the reminder. */
  children: (close: () => Promise<void>) => ReactNode;
}

/** What stands around a reminder: the way out, and the wish to hear no more of it for a while. */
export function ReminderFrame({ msgType, canWait, waitText, width = 310, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [isPutOff, setPutOff] = useState(false);

  async function close() {
    if (isPutOff) setDelayWithType(msgType);
    await popup.close();
  }

  return (
    <View style={[styles.column, { width }]}>
      <BackPress onBack={close} />
      <Touchable
        style={styles.close}
        hitSlop={12}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={close}
      >
        <IconFont name="ic_close2" size={28} color="#ffffff" />
      </Touchable>
      <View style={styles.content}>{children(close)}</View>
      {canWait ? (
        <Touchable
          style={styles.later}
          role="checkbox"
          aria-checked={isPutOff}
          onPress={() => setPutOff(!isPutOff)}
        >
          <Tick isOn={isPutOff} size={16} color="#ffffff" />
          <Text style={styles.laterText}>{waitText || t('dontRemindNearFuture')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    column: { alignItems: 'center', gap: 14 },
    close: { alignSelf: 'flex-end' },
    content: { width: '100%' },
    // Whatever lies behind it, the wish can be read.
    later: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      minHeight: 44,
      paddingHorizontal: 16,
      borderRadius: 22,
      backgroundColor: '#1f2328',
    },
    laterText: { ...texts(theme).body, color: '#ffffff' },
  });
}
