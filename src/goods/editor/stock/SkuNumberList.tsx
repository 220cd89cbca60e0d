import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../../components/form/NumberField';
import { Stepper } from '../../../components/form/Stepper';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import { skuKey } from '../skuKey';
import { specsTitle } from '../specsTitle';
import { ColorSections } from './ColorSections';
import { GoodsSizeStockEditItem } from './GoodsSizeStockEditItem';
import type { SkuNumbers } from './SkuNumbers';

interface Props {
  numbers: SkuNumbers;
  editable: boolean;
  header?: ReactElement | null;
}

const nameOf = ({ codeName, name }: ChosenSpec) => codeName || name;

/** The numbers of a style, size by size below their colours. */
export function SkuNumberList({ numbers, editable, header }: Props) {
  return (
    <ColorSections
      colors={numbers.colors}
      header={
        <>
          {header}
          <OthersBlock numbers={numbers} editable={editable} />
        </>
      }
      renderColor={(color) => <ColorBlock numbers={numbers} editable={editable} color={color} />}
    />
  );
}

/** Colours and sizes that the style no longer has, as long as something is left of them. */
function OthersBlock({ numbers, editable }: Omit<Props, 'header'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!numbers.others.length) return null;
  return (
    <View style={styles.block}>
      <Text style={styles.hint}>{t('removedWithStock', { specs: specsTitle() })}</Text>
      {numbers.others.map(({ colorId, sizeId, vxCaption }) => {
        const [color, size] = [
          { codeValue: colorId, codeName: '', name: vxCaption?.colorId ?? '' },
          { codeValue: sizeId, codeName: '', name: vxCaption?.sizeId ?? '' },
        ];
        return (
          <SizeRow
            key={skuKey({ colorId, sizeId })}
            numbers={numbers}
            editable={editable}
            color={color}
            size={size}
            isWhole
          />
        );
      })}
    </View>
  );
}

interface BlockProps extends Omit<Props, 'header'> {
  color: ChosenSpec;
}

function ColorBlock({ numbers, editable, color }: BlockProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const title = `${nameOf(color)} ${t('allSizes')}`;
  return (
    <View style={styles.block}>
      <View style={styles.header}>
        <Text style={styles.color} numberOfLines={1}>
          {nameOf(color)}
        </Text>
        <ColorSum numbers={numbers} color={color} />
        {editable && numbers.sizes.length > 1 ? (
          <>
            <NumberField
              title={title}
              placeholder={t('allSizesShort')}
              style={styles.all}
              onType={(num) => numbers.typeForAll(color, num)}
              onClear={() => numbers.endTyping()}
              onChange={(num) => numbers.change(num, color)}
            />
            <Stepper title={title} onValueChange={(step) => numbers.step(step, color)} />
          </>
        ) : null}
      </View>
      {numbers.sizes.map((size) => (
        <SizeRow
          key={size.codeValue}
          numbers={numbers}
          editable={editable}
          color={color}
          size={size}
        />
      ))}
    </View>
  );
}

const ColorSum = observer(function ColorSum({ numbers, color }: Omit<BlockProps, 'editable'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.sum}>{numbers.sumOf(color)}</Text>;
});

/** Reads its own number, so that an entry draws one row anew and not all of them. */
const SizeRow = observer(function SizeRow(
  props: BlockProps & { size: ChosenSpec; isWhole?: boolean },
) {
  const { numbers, editable, color, size, isWhole } = props;
  const names = [nameOf(color), nameOf(size)];
  return (
    <GoodsSizeStockEditItem
      color={isWhole ? '' : names[0]}
      size={isWhole ? names.join(' ') : names[1]}
      num={numbers.numOf(color, size)}
      enableEditInv={editable}
      onValueChange={(num) => numbers.change(num, color, size)}
      onStepperValueChanged={(step) => numbers.step(step, color, size)}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    block: { marginBottom: 10 },
    header: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    color: { ...text.heading, flexShrink: 1 },
    sum: { ...text.note, flex: 1 },
    hint: { ...text.note, color: colors.qk_redColor, paddingHorizontal: 16, paddingVertical: 10 },
    all: { width: 72 },
  });
}
