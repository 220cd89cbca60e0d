/*
 * Draws the row in which the customer of a sale is chosen, shown and taken off. The customer page
 * and the cross both go through `chooseCustomer`, the cross without a customer, and the row is
 * redrawn from the store. While nobody is chosen, a card scan takes the place of the cross.
 * `Figures` puts number, money and points below the name, as far as rights and settings allow.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../../components/icons/IconFont';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { RoleParamKeys } from '../../../core/parameters/RoleParamKeys';
import { Generals } from '../../../core/rights/Generals';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { figureText } from '../../../core/texts/figureText';
import { type TextKey, t } from '../../../core/texts/i18n';
import { customerMoney } from '../../../customer/customerMoney';
import { rechargeRight } from '../../../customer/rechargeRight';
import { shownNumber } from '../../../customer/shownNumber';
import type { BillCustomer } from '../../editor/BillCustomer';
import { chooseCustomer, onScanVipCard } from './chooseCustomer';
import { rechargeCustomer } from './rechargeCustomer';
import type { SaleEditor } from './SaleEditor';

/** Who buys, with his money and points. */
export const CustomerCell = observer(function CustomerCell({ editor }: { editor: SaleEditor }) {
  const { store, navigation } = editor;
  const { customer } = store;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // This disables the choice from the list alone. The card scan and the cross stay usable, so a
  // customer who came by a scanned card can still be taken off.
  const isFixed = stores.commonStore.roleParams[RoleParamKeys.MODIFY_SELECT_CUSTOMER] === '1';

  // The handlers travel as route parameters. Functions can't be serialised, so this page's
  // navigation state can't be saved and restored with them.
  function open() {
    store.tracking.trackSaleFeatureOpen('customer', 'list');
    navigation.navigate('CustomerSelection', {
      type: 'customer',
      // Called without a customer, it takes the present one off, just as the cross does. The
      // braces drop the result of `chooseCustomer`, so the customer page gets nothing to wait for.
      itemSelectedHandler: (chosen?: BillCustomer) => {
        chooseCustomer(store, chosen);
      },
      // The next piece is scanned there as well as a card.
      readCode: editor.scannerSvc.read,
    });
  }

  // The buttons at the right stand beside the main one and not inside it, so disabling that one
  // doesn't reach them. The recharge button needs both a customer and the right. The cross and the
  // card are icons without text, so their labels are what a screen reader can say and what a test
  // can look for.
  return (
    <View style={styles.row}>
      <NewbieTaskWrapper taskStepKey="createSalesBillSelCust" style={styles.wide}>
        <TouchableOpacity
          style={styles.main}
          accessibilityRole="button"
          disabled={isFixed}
          onPress={open}
        >
          <IconFont
            name="ic_user"
            size={20}
            color={customer ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
          />
          {customer ? (
            <View style={styles.customer}>
              <Text style={styles.name} numberOfLines={1}>
                {customer.name}
              </Text>
              <Figures customer={customer} />
            </View>
          ) : (
            <Text style={styles.placeholder}>{t('chooseCustomer')}</Text>
          )}
        </TouchableOpacity>
      </NewbieTaskWrapper>
      {customer ? (
        <>
          {PermissionSvc.hasPermission(rechargeRight()) ? (
            <TouchableOpacity
              style={styles.recharge}
              accessibilityRole="button"
              onPress={() => rechargeCustomer(editor)}
            >
              <Text style={styles.rechargeText}>{t('recharge')}</Text>
            </TouchableOpacity>
          ) : null}
          <TouchableOpacity
            style={styles.icon}
            accessibilityRole="button"
            accessibilityLabel={t('withoutCustomer')}
            onPress={() => chooseCustomer(store)}
          >
            <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
          </TouchableOpacity>
        </>
      ) : (
        <TouchableOpacity
          style={styles.icon}
          accessibilityRole="button"
          accessibilityLabel={t('scanMemberCode')}
          onPress={() => onScanVipCard(store)}
        >
          <IconFont name="ic_vip_card" size={22} color={colors.qk_primaryColor} />
        </TouchableOpacity>
      )}
    </View>
  );
});

/**
 * Figures with these titles are drawn in red, the others from `customerMoney` in green. The text
 * key is compared and not the translation, so it works in any language. Another title that stands
 * for a debt has to be added here, or it shows in green.
 */
const isMissing = (title: TextKey) => title === 'customerOwes' || title === 'giftOverspent';

/**
 * An observer of its own: it reads balance and points itself, so a change to them redraws the
 * badges without the whole row.
 */
const Figures = observer(function Figures({ customer }: { customer: BillCustomer }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { useScore } = stores.commonStore;
  // Without this right the money is left out, but the number and the points remain.
  const seesMoney = PermissionSvc.hasGeneralPermission(Generals.customerBalance);
  const number = shownNumber(customer);
  // The title is the key of a money badge, so `customerMoney` must not give the same title twice.
  // With `??`, a customer with 0 points shows 0; only a missing score is said to be unknown.
  return (
    <View style={styles.figures}>
      {number ? <Text style={styles.number}>{number}</Text> : null}
      {seesMoney
        ? customerMoney(customer).map(({ title, value }) => (
            <Text
              key={title}
              style={[styles.badge, isMissing(title) ? styles.debt : styles.balance]}
            >{`${t(title)} ${value}`}</Text>
          ))
        : null}
      {useScore ? (
        <Text
          style={[styles.badge, styles.score]}
        >{`${t('score')} ${figureText(customer.score ?? t('notKnown'))}`}</Text>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Appends `22` as the alpha in hex, 34 of 255 or about 13 %, for a pale ground in the colour of
  // the text: `#ff0000` becomes `#ff000022`. This works only with theme colours written as six hex
  // digits.
  const badge = (color: string) => ({ color, backgroundColor: `${color}22` });
  // `wide` takes the width that the buttons leave and stretches over the height of the row, and
  // `main` fills it, so that the whole area can be pressed. The buttons at the right are 44 high,
  // however small their icon or text.
  return StyleSheet.create({
    row: {
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 4,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    wide: { flex: 1, alignSelf: 'stretch' },
    main: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingLeft: 16,
      paddingVertical: 8,
    },
    customer: { flex: 1, gap: 4 },
    name: text.heading,
    placeholder: { ...text.name, color: colors.qk_tertiaryInfoColor },
    figures: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
    number: text.note,
    badge: {
      paddingHorizontal: 6,
      borderRadius: 4,
      overflow: 'hidden',
      fontSize: ScreenScale.fontSize(12),
      lineHeight: 18,
      fontVariant: ['tabular-nums'],
    },
    balance: badge(colors.qk_greenColor),
    debt: badge(colors.qk_redColor),
    score: badge(colors.qk_blueColor),
    recharge: { height: 44, justifyContent: 'center', paddingHorizontal: 10 },
    rechargeText: { ...text.body, color: colors.qk_primaryColor },
    icon: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  });
}
