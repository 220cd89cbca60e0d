import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { FormFooter } from '../../components/form/FormFooter';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { IconFont } from '../../components/icons/IconFont';
import { RefreshableList } from '../../components/list/RefreshableList';
import { SwipeRow } from '../../components/list/SwipeRow';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import {
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { onOpenVIPCard } from '../memberCard/onOpenVIPCard';
import { CustomerGroupType, CustomerOperationsStore } from './CustomerOperationsStore';
import type { CrowdItem } from './crowdKinds';

const GROUPS: [CustomerGroupType, TextKey][] = [
  [CustomerGroupType.CustomerGroupTypeForRecommend, 'recommendedCrowds'],
  [CustomerGroupType.CustomerGroupTypeForCustom, 'customCrowd'],
];

/** The groups of customers that the shop works through, and how many are in each today. */
export const CustomerOperationsScreen = observer(function CustomerOperationsScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CustomerOperationsStore());
  const { crowds, isCustom, customerGroupType } = store;
  const { read, list } = useReading(() => store.loadData(), {
    subject: customerGroupType,
    nothing: t('noCustomCrowd'),
  });
  // What was done to a crowd on its own page changes its number.
  useWhenBack(read);

  async function remove({ id, title }: CrowdItem) {
    const message = t('deleteCrowdConfirm', { name: title });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.deleteCustomerOperationsRuleItem(Number(id)));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('customerOperations')} />
      <DuoContentSafeAreaView>
        {PermissionSvc.hasPermission(Features.customer.query) ? (
          <TouchableOpacity
            style={styles.tile}
            accessibilityRole="button"
            onPress={() => navigation.navigate('CustomerLabelListScreen')}
          >
            <FuncIcon
              name="home-customer"
              backgroundColor={GradientColors.green}
              viewSize={40}
              showShadow={false}
            />
            <View style={styles.words}>
              <Text style={styles.title}>{t('customerLabels')}</Text>
              <Text style={styles.detail}>{t('manageLabels')}</Text>
            </View>
            <Arrow />
          </TouchableOpacity>
        ) : null}
        {PermissionSvc.hasPermission(Features.appMarket.vipCard) ? (
          <TouchableOpacity
            style={styles.tile}
            accessibilityRole="button"
            onPress={() => onOpenVIPCard(navigation)}
          >
            <FuncIcon
              name="ic_vip_card"
              backgroundColor={GradientColors.blue}
              viewSize={40}
              showShadow={false}
            />
            <View style={styles.words}>
              <Text style={styles.title}>{t('vipCard')}</Text>
              <Text style={styles.detail}>{t('manageVipCard')}</Text>
            </View>
            <Arrow />
          </TouchableOpacity>
        ) : null}
        <TabsView
          items={GROUPS.map(([key, title]) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={GROUPS.findIndex(([key]) => key === customerGroupType)}
          onTabItemClick={(index) => store.setGroupType(GROUPS[index][0])}
        />
        {isCustom ? (
          <UseGuideView
            title={t('swipeLeftToDeleteCrowd')}
            storageKey="customCrowds"
            rowCount={crowds.length}
          />
        ) : null}
        <RefreshableList
          data={crowds}
          keyExtractor={({ id, type }) => String(id ?? type)}
          estimatedItemSize={72}
          contentContainerStyle={styles.list}
          {...list}
          renderItem={({ item }: { item: CrowdItem }) => (
            <CrowdRow
              crowd={item}
              onPress={() => navigation.navigate('CustomerOpeDetailScreen', { item })}
              onRemove={isCustom ? () => remove(item) : undefined}
            />
          )}
        />
        {isCustom ? (
          <FormFooter
            text={t('addCustomCrowd')}
            onClick={() => navigation.navigate('CustomCrowdEditScreen', { onSaved: read })}
          />
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function Arrow() {
  const { colors } = useTheme();
  return <IconFont name="ic_arrow_10" size={12} color={colors.qk_quaternaryInfoColor} />;
}

interface RowProps {
  crowd: CrowdItem;
  onPress: () => void;
  onRemove?: () => void;
}

function CrowdRow({ crowd, onPress, onRemove }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, detail, iconName, iconBackgroundColor, number } = crowd;
  const actions = onRemove ? [{ text: t('delete'), onPress: onRemove }] : [];
  return (
    <SwipeRow rightActions={actions}>
      <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
        <FuncIcon
          name={iconName}
          backgroundColor={iconBackgroundColor}
          viewSize={40}
          showShadow={false}
        />
        <View style={styles.words}>
          <Text style={styles.title} numberOfLines={1}>
            {title}
          </Text>
          <Text style={styles.detail} numberOfLines={1}>
            {detail}
          </Text>
        </View>
        <Text style={styles.number}>{number ?? '--'}</Text>
        <Arrow />
      </TouchableOpacity>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const row: ViewStyle = {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    backgroundColor: colors.qk_secondaryBackgroundColor,
  };
  return StyleSheet.create({
    tile: { ...row, margin: 10, borderRadius: 8 },
    list: { paddingTop: 10, flexGrow: 1 },
    row,
    words: { flex: 1, gap: 3 },
    title: text.name,
    detail: text.caption,
    number: text.amount,
  });
}
