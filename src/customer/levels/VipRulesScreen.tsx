/*
 * Shows the levels as a table of four columns and leads on to the screens around them. useReading
 * runs the store's load, recombineData delivers the finished cells, and observer draws the table
 * again when the list is replaced. A tap on a row opens the customers of that rank, if the user
 * may query customers. Titles, cells and WIDTHS are separate lists tied together only by their
 * index, so a new column has to be added to each of them at the same place.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Name, points, discount and members. */
const WIDTHS = [1.2, 1.6, 1, 0.8];

/** The levels of membership. A tap shows who is at one. */
export const VipRulesScreen = observer(function VipRulesScreen({ navigation }: ScreenProps) {
  // Each level brings two colours for its dot, and this decides between color and darkColor.
  const { isDark } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { vipStore } = stores;
  // The method is handed over without its object; that works because the store binds its methods.
  // The emptiness it gives back takes the place of the rows while there are none.
  const { emptiness } = useReading(vipStore.loadVipRules);

  // The right is checked at the tap and not while drawing, so the rows look the same to everybody
  // and a user without it gets a message instead of the list.
  function jumpCustomerList(custRank: number, custRankName: string) {
    if (!PermissionSvc.hasPermission(Features.customer.query)) {
      AppAlert.alert(t('dontHavePre'));
      return;
    }
    // The two customer screens take different parameters: the first gets along with the rank, the
    // second also wants the jump flag and the name of the level.
    if (stores.commonStore.userParams.rofa_new_cust_front === '1') {
      navigation.push('CustomerIndexV2Screen', { custRank });
    } else {
      navigation.push('CustomerIndexScreen', { vipLeverJump: true, custRank, custRankName });
    }
  }

  // Already texts and numbers in column order. Before the first answer this is an empty array,
  // never undefined.
  const rows = vipStore.recombineData;
  // Without the right the header gets no title for its right item. The settings screen checks the
  // same right again when it opens, adds or saves.
  const mayEdit = PermissionSvc.hasPermission(Features.vip.edit);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('vipLevels')}
        navigationRightItem={mayEdit ? t('setting') : undefined}
        onRightClickHandler={() => navigation.navigate('VipRulesSettingScreen')}
      />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <View style={[styles.row, styles.head]}>
            {(['level', 'requiredPoints', 'discount', 'customerCount'] as const).map(
              (title, index) => (
                <Text
                  key={title}
                  style={[styles.title, { flex: WIDTHS[index] }, index === 0 && styles.name]}
                >
                  {t(title)}
                </Text>
              ),
            )}
          </View>
          {rows.map(({ item, color, darkColor, custRank, custRankName }) => (
            <DebouncedTouchable
              key={custRank}
              style={styles.row}
              accessibilityRole="button"
              accessibilityLabel={item.join(' ')}
              onPress={() => jumpCustomerList(custRank, custRankName)}
            >
              {item.map((text, index) => (
                <Text
                  // biome-ignore lint/suspicious/noArrayIndexKey: a cell is told by its place
                  key={index}
                  style={[styles.cell, { flex: WIDTHS[index] }, index === 0 && styles.name]}
                  numberOfLines={2}
                >
                  {index === 0 ? (
                    <Text aria-hidden style={{ color: isDark ? darkColor : color }}>
                      {'● '}
                    </Text>
                  ) : null}
                  {text}
                </Text>
              ))}
            </DebouncedTouchable>
          ))}
          {rows.length ? null : emptiness}
          {stores.commonStore.useScore ? null : (
            <ListViewTextArrowCell
              title={t('pointsRules')}
              value={t('notOpened')}
              tapHandler={() => navigation.navigate('ScoreIndexScreen')}
            />
          )}
          <ConfirmButton
            style={styles.paid}
            text={t('paidMembership')}
            isOutlined
            onClick={() => navigation.navigate('SVIPRankListScreen')}
          />
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Later styles in an array win: head lowers the row's minHeight from 44 to 38, WIDTHS replaces
  // the flex of 1 in title and cell, and name sets the first column to the left. The widths are
  // shares of 4.6 in all: a row 360 wide has 328 left inside its padding, which makes columns of
  // about 86, 114, 71 and 57.
  return StyleSheet.create({
    content: { paddingTop: 10, paddingBottom: 24 },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 38 },
    title: { ...text.note, flex: 1, textAlign: 'center' },
    cell: { ...text.body, flex: 1, textAlign: 'center' },
    name: { textAlign: 'left' },
    paid: { marginTop: 24, marginHorizontal: 16 },
  });
}
