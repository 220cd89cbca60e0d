import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { ImageBackgroundView } from '../../components/picture/ImageBackgroundView';
import { KZImageView } from '../../components/picture/KZImageView';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { AppColors } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';

interface Props {
  onPress?: () => void;
  /** The row of buttons below the names. */
  children?: ReactNode;
}

/** The shop and the user, at the top of the menu. */
export const SideTopView = observer(function SideTopView({ onPress, children }: Props) {
  const { top } = useSafeAreaInsets();
  const { shopName, userName, roleNames } = stores.userStore.user ?? {};
  return (
    <View style={{ paddingTop: top, paddingBottom: children ? 0 : 20 }}>
      <ImageBackgroundView
        style={StyleSheet.absoluteFill}
        source={require('../../resource/img/sidebg.png')}
        resizeMode="stretch"
        capInsets={{ top: 100, left: 100, bottom: 100, right: 100 }}
      />
      <DebouncedTouchable
        {...(onPress && { role: 'button' })}
        disabled={!onPress}
        style={styles.person}
        onPress={onPress}
      >
        <KZImageView
          style={styles.avatar}
          source={stores.shopManageStore.detail.logoSource}
          userInteractionEnabled={false}
        />
        <View style={styles.names}>
          <Text style={styles.shopName} numberOfLines={1}>
            {shopName}
          </Text>
          <View style={styles.user}>
            <Text style={styles.userName} numberOfLines={1}>
              {userName}
            </Text>
            {roleNames && roleNames !== userName ? (
              <Text style={styles.duty} numberOfLines={1}>
                {roleNames}
              </Text>
            ) : null}
          </View>
        </View>
      </DebouncedTouchable>
      {children ? <View style={styles.actions}>{children}</View> : null}
    </View>
  );
});

const { scaleWidth, font } = ScreenScale;
const side = scaleWidth(60);

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', marginTop: 20, marginHorizontal: 20 },
  avatar: { width: side, height: side, borderRadius: side / 2 },
  names: { flex: 1, marginLeft: 14 },
  shopName: {
    marginVertical: 2,
    fontSize: ScreenScale.fontSize(19),
    fontWeight: 'bold',
    color: AppColors.white,
  },
  user: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 4 },
  userName: { flexShrink: 1, fontSize: ScreenScale.fontSize(13), color: AppColors.white },
  duty: {
    maxWidth: '60%',
    paddingHorizontal: 3,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: AppColors.white,
    fontSize: font(FontType.smallTitle),
    color: AppColors.white,
  },
  actions: {
    height: scaleWidth(69),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-evenly',
    margin: 20,
    borderRadius: 8,
    backgroundColor: AppColors.halfTransparent,
  },
});
