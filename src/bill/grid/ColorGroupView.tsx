import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { endEditing } from '../../components/form/endEditing';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { ColorNum } from './ColorNum';
import type { ColorSizeItem } from './ColorSizeItem';

interface Props {
  colors: ColorSizeItem[];
  isSelected: (color: ColorSizeItem) => boolean;
  /** The pieces entered for a colour. */
  numOf: (color: ColorSizeItem) => number | undefined;
  onPress: (color: ColorSizeItem) => void;
  /** One has to be chosen before anything else. */
  isMissing?: boolean;
  /** Stands beside the title. */
  children?: ReactNode;
}

/** The colours of a style to choose from. */
export const ColorGroupView = observer(function ColorGroupView(props: Props) {
  const { colors, isSelected, numOf, onPress, isMissing, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { dueOf } = NewbieTaskManager.shared();
  const step = dueOf('createSalesBillSelColor', 'createPurBackBillSelColor');
  return (
    <View style={styles.group}>
      <View style={styles.header}>
        <Text style={styles.title}>{stores.commonStore.spec1.name}</Text>
        {children}
      </View>
      <NewbieTaskWrapper
        taskStepKey={colors.some(isSelected) ? undefined : step}
        style={styles.colors}
      >
        {colors.map((color) => {
          const isChosen = isSelected(color);
          return (
            <Touchable
              key={color.ID}
              hitSlop={4}
              style={[styles.color, isMissing && styles.missing, isChosen && styles.chosen]}
              accessibilityRole="button"
              aria-selected={isChosen}
              aria-pressed={isChosen}
              accessibilityLabel={color.name}
              onPress={() => {
                // What is being typed belongs to the colours that were chosen until now.
                endEditing();
                onPress(color);
              }}
            >
              <Text style={[styles.name, isChosen && styles.chosenName]}>{color.name}</Text>
              <ColorNum num={numOf(color)} />
            </Touchable>
          );
        })}
      </NewbieTaskWrapper>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    group: {
      paddingHorizontal: 15 * ScreenScale.marginScale(),
      paddingBottom: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
    title: { ...text.value, flex: 1 },
    colors: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    color: {
      minWidth: 64,
      height: 36,
      paddingHorizontal: 16,
      borderRadius: 6,
      borderWidth: 1,
      borderColor: 'transparent',
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    missing: { borderColor: colors.qk_redColor },
    chosen: { borderColor: colors.qk_primaryColor, backgroundColor: `${colors.qk_primaryColor}14` },
    name: { ...text.body, color: colors.qk_primaryInfoColor },
    chosenName: { color: colors.qk_primaryColor },
  });
}
