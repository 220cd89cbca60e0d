/*
 * Draws one level as a card with three fields: name, points and discount. Nothing typed is kept
 * here: each cell hands its new value to store.change, which writes it into the level with the
 * same localKey, and observer then draws the card again from that object. The delete button goes
 * to store.removeLevel in the same way. Values are checked only when the store saves, so a field
 * may be empty or wrong meanwhile.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { EditorLevel, VipEditStore } from './VipEditStore';

interface Props {
  store: VipEditStore;
  level: EditorLevel;
  /**
   * Counts from 0 and is shown plus one, so the card at index 2 is titled with 3. It follows the
   * list: cards behind a removed one move up a number.
   */
  index: number;
}

/** One level of membership. The first one is everybody's: it stays, and needs no points. */
export const LevelCard = observer(function LevelCard({ store, level, index }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // For the default level only the points are locked and the delete button is left out; its name
  // and discount stay open. The store refuses to remove it as well, so the rule doesn't depend on
  // this card alone.
  const { isDefault } = level;
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <View style={styles.titles}>
          <Text style={styles.title}>{t('vipLevelNumber', { number: index + 1 })}</Text>
          {isDefault ? <Text style={styles.tip}>{t('vipLevelDefaultTip')}</Text> : null}
        </View>
        {isDefault ? null : (
          <Touchable
            style={styles.delete}
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={`${t('delete')} ${level.custRankName}`}
            onPress={() => store.removeLevel(level)}
          >
            <IconFont name="ic_delete" size={18} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        )}
      </View>
      <FormEditorCell
        title={t('vipLevelName')}
        value={level.custRankName}
        placeholder={t('pleaseInput')}
        onValueChange={(custRankName) => store.change(level, { custRankName })}
        showSeparator
      />
      <FormEditorCell
        type="num"
        title={t('requiredPoints')}
        value={level.scoreValueClause}
        placeholder={t('pleaseInput')}
        readOnly={isDefault}
        negativeEnable={false}
        onValueChange={(scoreValueClause) => store.change(level, { scoreValueClause })}
        showSeparator
      />
      <DiscountCell
        title={t('discount')}
        value={level.discount}
        placeholder={t('pleaseInput')}
        onValueChange={(discount) => store.change(level, { discount })}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The card takes 94 % of the width up to 596: a width of 360 gives 338.4, and from about 634 on
  // it grows no more.
  return StyleSheet.create({
    card: {
      width: '94%',
      maxWidth: 596,
      overflow: 'hidden',
      borderRadius: 8,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 48, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
    titles: { flex: 1, gap: 2, paddingVertical: 6 },
    title: text.heading,
    tip: text.caption,
    delete: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
  });
}
