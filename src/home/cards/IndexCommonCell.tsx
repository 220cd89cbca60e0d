import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { CellTextItem, type FigureItem } from './CellTextItem';
import { ItemTopView } from './ItemTopView';

interface Props {
  iconRequire: ReactNode;
  title: string;
  textItems: FigureItem[];
  showsNumbers: boolean;
  onItemClick: () => void;
  onAdd?: () => void;
  taskStepKey?: ShownStep;
  style?: StyleProp<ViewStyle>;
}

/** A card with some figures, which opens the list that they come from. */
export function IndexCommonCell(props: Props) {
  const { iconRequire, title, textItems, showsNumbers, onItemClick, onAdd, taskStepKey, style } =
    props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity activeOpacity={0.7} style={[styles.card, style]} onPress={onItemClick}>
      <ItemTopView
        iconRequire={iconRequire}
        title={title}
        onTopClick={onItemClick}
        onAdd={onAdd}
        taskStepKey={taskStepKey}
      />
      {textItems.length ? (
        <View style={styles.figures}>
          {textItems.map((item) => (
            <CellTextItem key={item.title} {...item} showsNumbers={showsNumbers} />
          ))}
        </View>
      ) : null}
    </TouchableOpacity>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    card: {
      paddingHorizontal: 16,
      paddingTop: 6,
      paddingBottom: 6,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    figures: { flexDirection: 'row', gap: 12, marginTop: 4, marginBottom: 10 },
  });
}
