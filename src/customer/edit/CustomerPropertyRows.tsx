import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { CustomerEditStore } from './CustomerEditStore';
import { CustomerExtraPropValueItem } from './CustomerExtraPropValueItem';

/** The customer's sizes, and what else the shop notes of its customers. */
export const CustomerPropertyRows = observer(function CustomerPropertyRows({
  store,
}: {
  store: CustomerEditStore;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!store.properties.length) return null;
  return (
    <>
      <Text style={styles.heading}>{t('customerSizes')}</Text>
      {store.properties.map((item) => (
        <CustomerExtraPropValueItem
          key={item.key}
          item={item}
          value={store.sizeDocData.get(item.key)}
          onChange={(value) => store.updateProperty(item, value)}
        />
      ))}
    </>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    heading: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 16, paddingBottom: 8 },
  });
}
