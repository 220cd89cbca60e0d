import { StackActions } from '@react-navigation/native';
import { Image, StyleSheet, Text, View } from 'react-native';
import { FontType } from '../../../components/theme/FontType';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { Button } from './Button';

interface Params {
  params: {
    /** The new goods. */
    id: number | string;
    /** Its other shops can't sell them. */
    isOwn?: boolean;
    /** Takes them into the purchase from which they were added. */
    goPurchaseHandler?: (id: number | string) => void;
  };
  key?: string;
}

/** New goods were saved; from here one adds the next or goes back to where the editor was opened. */
export function AddGoodsSuccess({ navigation, route }: ScreenProps<Params>) {
  const { params, key } = route.params;
  const { id, isOwn, goPurchaseHandler } = params;
  const styles = withPropsStyles(useTheme(), getStyles);

  function replaceAction(next: { routeName: string; params: object; key?: string }) {
    navigation.dispatch(StackActions.replace(next.routeName, { ...next.params, key: next.key }));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('goodsAdded')} />
      <DuoContentSafeAreaView style={styles.content}>
        <View style={styles.news}>
          <Image
            source={require('../../../resource/img/add_goods_success.png')}
            style={styles.picture}
          />
          <Text style={styles.text}>{t('goodsAdded')}</Text>
          {isOwn ? <Text style={styles.note}>{t('soldOnlyHere')}</Text> : null}
        </View>
        <View style={styles.buttons}>
          {goPurchaseHandler && (
            <Button
              type="primary"
              text={t('purchaseTheseGoods')}
              handler={() => goPurchaseHandler(id)}
            />
          )}
          <Button
            type={goPurchaseHandler ? 'normal' : 'primary'}
            text={t('addAnotherGoods')}
            handler={() =>
              replaceAction({
                routeName: 'GoodsEditScreen',
                // The purchase can have the next one, too.
                params: { type: 'add', goPurchaseHandler },
                key,
              })
            }
          />
          <Button text={t('done')} handler={() => navigation.goBack()} />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    content: { flex: 1, alignItems: 'center', justifyContent: 'space-between' },
    news: { alignItems: 'center', marginTop: 80 },
    picture: { width: 160, height: 160 },
    text: {
      marginTop: 10 * ScreenScale.marginScale(),
      textAlign: 'center',
      fontSize: ScreenScale.font(FontType.primaryTitle),
      color: colors.qk_primaryInfoColor,
    },
    note: { ...texts(theme).note, marginTop: 8, marginHorizontal: 32, textAlign: 'center' },
    buttons: { width: '100%', alignItems: 'center', paddingHorizontal: 20, paddingBottom: 20 },
  });
}
