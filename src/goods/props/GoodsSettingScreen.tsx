import { observer } from 'mobx-react-lite';
import { ScrollView, View } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';

const device = LocalRequireSettingSvc.shared();

interface Entry {
  title: string;
  screen: string;
  params?: object;
}

const MAINTAIN = { mode: 1 };
const EDIT = { mode: 'edit' };

const entries = (): Entry[] => {
  const { spec1, spec2 } = stores.commonStore;
  return [
    { title: t('unit'), screen: 'UnitScreen' },
    { title: t('brand'), screen: 'BrandScreen' },
    { title: t('class'), screen: 'CategoryScreen', params: MAINTAIN },
    { title: t('material'), screen: 'MaterialScreen' },
    { title: t('goodsStyle'), screen: 'StyleScreen' },
    { title: spec1.name, screen: 'ColorScreen', params: EDIT },
    { title: spec2.name, screen: 'SizeScreen', params: EDIT },
    { title: t('priceType'), screen: 'PriceTypeScreen' },
    { title: t('serviceGoods'), screen: 'ServiceGoodsScreen' },
  ];
};

/** Leads to everything by which the shop describes its goods. Each page asks for its own rights. */
export const GoodsSettingScreen = observer(function GoodsSettingScreen({
  navigation,
}: ScreenProps) {
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('GoodsSettingScreen')}
        enableBackToHome="always"
      />
      <DuoContentSafeAreaView>
        <ScrollView>
          <SeparatorLine height={10} transparent />
          {entries().map(({ title, screen, params }) => (
            <View key={screen}>
              <ListViewTextArrowCell
                title={title}
                tapHandler={() => navigation.navigate(screen, params)}
              />
              <SeparatorLine />
            </View>
          ))}
          {stores.commonStore.shops.length > 1 ? (
            <FormSwitchCell
              title={t('askBeforeSharing')}
              value={!device.settings.get(SettingKeys.PUBLIC_SHOP_CONFIRM)}
              onValueChange={(isAsked) =>
                device.update(SettingKeys.PUBLIC_SHOP_CONFIRM, !isAsked).catch(showError)
              }
            />
          ) : null}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});
