import { observer } from 'mobx-react-lite';
import { Image, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { saveParameter } from '../../core/parameters/saveParameter';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsPicturesRow } from '../editor/images/GoodsPicturesRow';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

interface Params {
  store: BatchAddGoodsStore;
  uniqueID: string;
}

/** All pictures of one new goods: to add, to sort, to remove. */
export const SelImageDetails = observer(function SelImageDetails({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const pictures = route.params.store.pictures.get(route.params.uniqueID);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('goodsPicture')} />
      <DuoContentSafeAreaView>
        <Page>{pictures ? <GoodsPicturesRow pictures={pictures} editable /> : null}</Page>
        <ConfirmButton
          style={styles.button}
          text={t('confirm')}
          onClick={() => navigation.goBack()}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/** What the page for several new goods shows in this shop. */
export const BatchAddGoodsConfigScreen = observer(function BatchAddGoodsConfigScreen({
  route,
}: ScreenProps<Pick<Params, 'store'>>) {
  const { store } = route.params;
  const switches = [
    { key: 'showDefaultSpec', title: t('batchDefaultSpec') },
    { key: 'showBarcode', title: t('batchShowBarcode') },
    { key: 'showProps', title: t('batchShowProps') },
  ] as const;

  async function change(key: (typeof switches)[number]['key'], isOn: boolean) {
    const former = store.uiConfig;
    const config = { ...former, [key]: isOn };
    store.setUIConfig(config);
    try {
      await saveParameter('batch_add_goods_ui_config', JSON.stringify(config));
    } catch (error) {
      store.setUIConfig(former);
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('setting')} />
      <DuoContentSafeAreaView>
        {switches.map(({ key, title }) => (
          <FormSwitchCell
            key={key}
            title={title}
            value={store.uiConfig[key]}
            onValueChange={(isOn) => change(key, isOn)}
          />
        ))}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/** The goods are there; from here one adds more, or has done. */
export function BatchAddGoodsSuccess({ navigation, route }: ScreenProps<{ count: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('goodsAdded')} />
      <DuoContentSafeAreaView>
        <View style={styles.news}>
          <Image
            source={require('../../resource/img/add_goods_success.png')}
            style={styles.picture}
          />
          <Text style={styles.text}>{t('batchAdded', { count: route.params.count })}</Text>
        </View>
        <ConfirmButton
          style={styles.button}
          text={t('addMoreGoods')}
          onClick={() => navigation.replace('BatchAddGoodsScreen')}
        />
        <ConfirmButton
          style={styles.button}
          isOutlined
          text={t('done')}
          onClick={() => navigation.goBack()}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    button: { marginHorizontal: 16, marginBottom: 12 },
    news: { alignItems: 'center', gap: 16, paddingVertical: 48 },
    picture: { width: 160, height: 160 },
    text: texts(theme).heading,
  });
}
