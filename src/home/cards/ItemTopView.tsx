import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconFont } from '../../components/icons/IconFont';
import { RowTitle, RowWithButtons } from '../../components/list/RowWithButtons';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  iconRequire: ReactNode;
  title: string;
  onTopClick: () => void;
  /** Starts a new bill, customer or style. */
  onAdd?: () => void;
  /** The first job that begins with it. */
  taskStepKey?: ShownStep;
}

/** The title of a card. */
export function ItemTopView({ iconRequire, title, onTopClick, onAdd, taskStepKey }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <RowWithButtons style={styles.row} onPress={onTopClick}>
      <RowTitle style={styles.title} onPress={onTopClick}>
        {iconRequire}
        <Text style={styles.text}>{title}</Text>
        <IconFont name="ic_arrow_10" size={10} color={colors.qk_quaternaryInfoColor} />
      </RowTitle>
      {onAdd && (
        <NewbieTaskWrapper taskStepKey={taskStepKey}>
          <DebouncedTouchable
            accessibilityRole="button"
            accessibilityLabel={t('addNamed', { name: title })}
            hitSlop={8}
            onPress={onAdd}
          >
            <IconFont
              name="jia"
              size={16}
              color={colors.qk_primaryColor}
              circle
              viewSize={30}
              backgroundColor={colors.qk_tertiaryNoticeBackgroundColor}
            />
          </DebouncedTouchable>
        </NewbieTaskWrapper>
      )}
    </RowWithButtons>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { height: 44, flexDirection: 'row', alignItems: 'center' },
    // The button follows it: at the card's other end it would lie below those that float over the page.
    title: {
      height: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingRight: 16,
    },
    text: text.heading,
  });
}
