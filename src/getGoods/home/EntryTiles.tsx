/*
 * Lays out four tiles in two rows, each opening a screen through onOpen. The figures come from the
 * store's money and tiles; as an observer the component fills them in when they arrive, and the
 * tiles can be tapped before that. Three tiles open their screen directly, while income and
 * expenses first passes a check of rights.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import {
  SolidColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import type { GetGoodsHomeStore } from './GetGoodsHomeStore';
import { MarketingItemView } from './MarketingItemView';

interface Props {
  store: GetGoodsHomeStore;
  onOpen: (screen: string) => void;
}

/** The ways to suppliers, pictures, the shop's own money and owed goods. */
export const EntryTiles = observer(function EntryTiles({ store, onOpen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { money } = store;
  const { pictures, owed } = store.tiles;
  // The picture count alone decides whether both figures are handed over. With picCount 0 or
  // missing the list is empty, even if styleCount is 5; with picCount 12 and styleCount 5 both
  // lines are there.
  const cloudItems = pictures?.picCount
    ? [
        { title: t('styleNum'), value: pictures.styleCount },
        { title: t('pictureNum'), value: pictures.picCount },
      ]
    : [];

  function openIncomeExpenses() {
    // The right is checked at the tap, not while drawing. Without it onOpen is not called and the
    // user stays on this screen.
    if (PermissionSvc.hasPermissionAndShowMessage(Features.inExp.inExp)) {
      onOpen('IncomeExpensesScreen');
    }
  }

  // A figure not loaded yet must not look like a zero. While owed is unset its tile gets
  // UNKNOWN_SUM; once owed is there but lacks restNum, it gets 0. The money tile keeps the same
  // distinction, with the 0 passed through moneyInWords.
  return (
    <View style={styles.tiles}>
      <View style={styles.row}>
        <MarketingItemView
          title={t('viewGoods')}
          icon="nahuo-kankuan-biaoti"
          color={SolidColors.blue}
          onPress={() => onOpen('SupplierListScreenV3')}
        >
          <Invitation text={t('onceOrderPurchase')} />
        </MarketingItemView>
        <MarketingItemView
          title={t('onceDownloadImg')}
          icon="xiangce"
          color={SolidColors.pink}
          items={cloudItems}
          onPress={() => onOpen('OneKeyDownloadListScreenV3')}
        >
          <Invitation text={t('onceDownloadPhoto')} />
        </MarketingItemView>
      </View>
      <View style={styles.row}>
        <MarketingItemView
          title={t('incomeExpenses')}
          icon="nahuogongyingshang"
          color={SolidColors.purple}
          items={[
            {
              title: t('todayRevenue'),
              value: money ? moneyInWords(money.inMoney ?? 0) : UNKNOWN_SUM,
            },
            {
              title: t('todayExpenses'),
              value: money ? moneyInWords(money.outMoney ?? 0) : UNKNOWN_SUM,
            },
          ]}
          onPress={openIncomeExpenses}
        />
        <MarketingItemView
          title={t('checkGoods')}
          icon="nahuo-chahuo-biaoti"
          color={SolidColors.green}
          items={[
            { title: t('numOfOrder'), value: owed ? (owed.billCount ?? 0) : UNKNOWN_SUM },
            { title: t('oweGoods'), value: owed ? (owed.restNum ?? 0) : UNKNOWN_SUM },
          ]}
          onPress={() => onOpen('GetGoodsCheckGoodsScreen')}
        />
      </View>
    </View>
  );
});

/**
 * Given as a child to the two upper tiles, a line of text with an arrow. It has no press handler
 * of its own.
 */
function Invitation({ text }: { text: string }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.invitation}>
      <Text style={styles.text}>{text}</Text>
      <IconFont name="ic_arrow_10" size={11} color={colors.qk_tertiaryInfoColor} />
    </View>
  );
}

/**
 * Shared by EntryTiles and Invitation, so a change to these keys touches both.
 */
function getStyles(theme: Theme) {
  return StyleSheet.create({
    tiles: { gap: 10, padding: 12 },
    row: { flexDirection: 'row', gap: 10 },
    invitation: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    text: texts(theme).note,
  });
}
