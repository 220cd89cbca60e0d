import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { endEditing } from '../../../components/form/endEditing';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { Touchable } from '../../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { plus } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { ColorNum } from '../../grid/ColorNum';
import type { BillGroupGoodsAddStore } from './BillGroupGoodsAddStore';

interface Props {
  store: BillGroupGoodsAddStore;
}

/** The colours, one or several of which the sizes below are for. */
export const BillGroupGoodsAddHeader = observer(function BillGroupGoodsAddHeader({ store }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const numOf = (color: string) =>
    plus(
      0,
      ...[...store.details.values()].map(({ colorId, num }) => (colorId === color ? num : 0)),
    );
  return (
    <View style={styles.header}>
      <FormSwitchCell
        title={t('chooseSeveralColors')}
        value={store.enableMultiSelectColor}
        onValueChange={(isOn) => {
          endEditing();
          store.setMultiSelectColor(isOn);
        }}
      />
      <View style={styles.colors}>
        {store.colors.map((color) => {
          const code = String(color.codeValue);
          const isChosen = store.selectedColors.has(code);
          const num = numOf(code);
          return (
            <Touchable
              key={code}
              hitSlop={5}
              role="button"
              aria-selected={isChosen}
              aria-pressed={isChosen}
              accessibilityLabel={num ? `${color.codeName} ${num}` : color.codeName}
              style={[styles.color, isChosen && styles.chosen]}
              onPress={() => {
                // What is being typed belongs to the colours that were chosen until now.
                endEditing();
                store.colorToggle(color);
              }}
            >
              <Text style={[styles.colorText, isChosen && styles.chosenText]}>
                {color.codeName}
              </Text>
              <ColorNum num={num} />
            </Touchable>
          );
        })}
      </View>
      <View style={styles.titles}>
        {[stores.commonStore.spec2.name, t('inventory'), t('num')].map((title, index) => (
          <Text key={title} style={[styles.title, index === 2 && styles.wide]}>
            {title}
          </Text>
        ))}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const title: TextStyle = { ...text.caption, flex: 1, textAlign: 'center' };
  return StyleSheet.create({
    header: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    colors: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 15 },
    color: {
      minHeight: 34,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 17,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
    },
    chosen: { borderColor: colors.qk_primaryColor },
    colorText: text.body,
    chosenText: { color: colors.qk_primaryColor },
    titles: {
      minHeight: 36,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 15,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    title,
    wide: { flex: 5 },
  });
}
