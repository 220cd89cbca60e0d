import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { FunctionNode } from '../../core/rights/Features';
import { t } from '../../core/texts/i18n';
import type { FunctionTicks } from './FunctionTicks';
import type { PositionAddStore } from './PositionAddStore';

interface Props {
  store: PositionAddStore;
  /** Missing while the position is new. */
  onReset?: () => void;
}

/** The functions of a position: headings at the left, what stands under one of them at the right. */
export const FunctionRights = observer(function FunctionRights({ store, onReset }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.fill}>
      <View style={styles.strip}>
        <Text style={styles.note}>{t('configPositionPre')}</Text>
        {onReset ? (
          <Touchable hitSlop={8} accessibilityRole="button" onPress={onReset}>
            <Text style={styles.reset}>{t('reset')}</Text>
          </Touchable>
        ) : null}
      </View>
      <View style={styles.lists}>
        <ScrollView style={styles.headings}>
          {store.offeredFunctions.map((node, index) => (
            <Row
              key={node.code}
              node={node}
              ticks={store.ticks}
              arrow={index === store.index ? 'here' : 'elsewhere'}
              onPress={() => store.changeChild(index)}
              onTick={() => store.changeChild(index)}
            />
          ))}
        </ScrollView>
        <ScrollView key={store.index} style={styles.functions}>
          {store.secondData.map((node) =>
            node.items ? (
              <Group key={node.code} node={node} ticks={store.ticks} />
            ) : (
              <Row key={node.code} node={node} ticks={store.ticks} />
            ),
          )}
        </ScrollView>
      </View>
    </View>
  );
});

function Group({ node, ticks }: { node: FunctionNode; ticks: FunctionTicks }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <Row
        node={node}
        ticks={ticks}
        arrow={isOpen ? 'up' : 'down'}
        onPress={() => setIsOpen(!isOpen)}
      />
      {isOpen
        ? node.items?.map((item) => <Row key={item.code} node={item} ticks={ticks} isIndented />)
        : null}
    </>
  );
}

interface RowProps {
  node: FunctionNode;
  ticks: FunctionTicks;
  isIndented?: boolean;
  arrow?: 'here' | 'elsewhere' | 'up' | 'down';
  /** Without it the whole row ticks. */
  onPress?: () => void;
  onTick?: () => void;
}

const Row = observer(function Row(props: RowProps) {
  const { node, ticks, isIndented, arrow, onPress, onTick } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isTicked = ticks.isTicked(node);
  const isPartly = ticks.isPartly(node);

  function tick() {
    onTick?.();
    ticks.toggle(node);
  }

  return (
    <View style={[styles.row, isIndented && styles.indented]}>
      <Touchable
        hitSlop={12}
        accessibilityRole="checkbox"
        accessibilityLabel={node.value}
        aria-checked={isPartly ? 'mixed' : isTicked}
        onPress={tick}
      >
        <Tick isOn={isTicked} isPartly={isPartly} />
      </Touchable>
      <TouchableOpacity style={styles.name} onPress={onPress ?? tick}>
        <Text style={[styles.text, isIndented && styles.subordinate]} numberOfLines={2}>
          {node.value}
        </Text>
        {arrow ? (
          <IconFont
            name={arrow === 'up' ? 'ic_arrow_10_up' : 'ic_arrow_10'}
            size={10}
            color={arrow === 'here' ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
          />
        ) : null}
      </TouchableOpacity>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const height = ScreenScale.heightScale();
  return StyleSheet.create({
    fill: { flex: 1 },
    strip: {
      minHeight: 29 * height,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingVertical: 6,
    },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    reset: { ...text.note, color: colors.qk_primaryColor },
    lists: { flex: 1, flexDirection: 'row' },
    headings: {
      flex: 4,
      borderRightWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    functions: { flex: 5, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 45 * height,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingLeft: 14,
    },
    indented: { paddingLeft: 34 },
    name: {
      flex: 1,
      alignSelf: 'stretch',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingRight: 12,
      paddingVertical: 6,
    },
    text: { ...text.body, flex: 1, color: colors.qk_primaryInfoColor },
    subordinate: { color: colors.qk_secondaryInfoColor },
  });
}
