import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { Touchable } from '../form/Touchable';
import { NewbieTaskWrapper } from '../guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../guide/newbie/newbieTaskSteps';
import { IconFont } from '../icons/IconFont';
import type { IconName } from '../icons/IconFontSet';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { PopupContext } from './ModalContainer';
import { PopupHost } from './PopupHost';

export interface Way {
  icon: IconName;
  title: string;
  note: string;
  isRecommended?: boolean;
  taskStepKey?: ShownStep;
  open: () => unknown;
}

interface Props {
  title: string;
  ways: Way[];
}

function Content({ title, ways }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <Touchable role="button" aria-label={t('close')} hitSlop={12} onPress={() => popup.close()}>
          <IconFont name="ic_close" size={18} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      {ways.map(({ icon, title, note, isRecommended, taskStepKey, open }, index) => (
        // What it says of the first way doesn't cover the second.
        <NewbieTaskWrapper key={title} taskStepKey={taskStepKey} isAbove={!index}>
          <DebouncedTouchable
            accessibilityRole="button"
            accessibilityLabel={title}
            style={[styles.way, isRecommended && styles.recommended]}
            onPress={() => popup.close().then(open)}
          >
            <IconFont name={icon} size={24} color={colors.qk_primaryColor} />
            <View style={styles.words}>
              <View style={styles.nameLine}>
                <Text style={styles.name}>{title}</Text>
                {isRecommended ? <Text style={styles.mark}>{t('recommended')}</Text> : null}
              </View>
              <Text style={styles.note}>{note}</Text>
            </View>
          </DebouncedTouchable>
        </NewbieTaskWrapper>
      ))}
    </View>
  );
}

/** Offers several ways to do the same, each with a word on what it is good for. */
export const WayPicker = {
  show: (props: Props) => PopupHost.show(<Content {...props} />, { maskClosable: true }),
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 320,
      maxWidth: '100%',
      gap: 12,
      padding: 20,
      borderRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    title: text.heading,
    way: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 14,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: colors.qk_popBorderColor,
    },
    recommended: { borderColor: colors.qk_primaryColor },
    words: { flex: 1, gap: 4 },
    nameLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: text.name,
    mark: {
      ...text.caption,
      paddingHorizontal: 6,
      borderRadius: 4,
      overflow: 'hidden',
      color: colors.qk_primaryColor,
      backgroundColor: colors.qk_tertiaryNoticeBackgroundColor,
    },
    note: text.note,
  });
}
