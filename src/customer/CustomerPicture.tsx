/*
 * Shows a customer's picture through PersonPicture and, unless it is read-only, lays a camera
 * button over the lower right corner. Pressing that picks an image and hands it with the
 * customer's id to changeAvatar. The component keeps no state: what it draws comes from the
 * customer it is given, so a new picture shows once that object brings another avatar.
 */
import { StyleSheet, View } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { IconFont } from '../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../components/picture/getUrlFromAllByHeight';
import { pickImages } from '../components/picture/pickImages';
import { showError } from '../components/popup/showError';
import { withLoading } from '../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { t } from '../core/texts/i18n';
import { changeAvatar } from './changeAvatar';
import type { CustomerFile } from './file/CustomerFileSvc';
import { PersonPicture } from './PersonPicture';

interface Props {
  customer: CustomerFile['userCust'];
  size?: number;
  isReadOnly?: boolean;
}

/**
 * The crop is square, as is the box in which PersonPicture shows it at whatever size.
 */
const SAVED_SIZE = { width: 300, height: 300 };

/** A customer's picture, which opens large; the camera beside it changes it. */
export function CustomerPicture({ customer, size = 60, isReadOnly }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { id, userName, avatar, gender } = customer;

  async function change() {
    const [photo] = await pickImages({ cropping: SAVED_SIZE });
    // An empty pick gives undefined here and ends before changeAvatar, without a message.
    if (!photo) return;
    try {
      await withLoading(() => changeAvatar(id, photo));
    } catch (error) {
      showError(error);
    }
  }

  const uri = getUrlFromAllByHeight.originDocURL(avatar);
  return (
    <View style={styles.picture}>
      <PersonPicture name={userName} uri={uri} gender={gender} size={size} />
      {isReadOnly ? null : (
        <Touchable
          style={styles.camera}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('customerPicture')}
          onPress={change}
        >
          <IconFont name="ic_photo" size={13} color={theme.colors.qk_secondaryInfoColor} />
        </Touchable>
      )}
    </View>
  );
}

/**
 * alignSelf keeps the wrapper as narrow as the picture, so the camera, placed from the wrapper's
 * edges, sticks out 4 beyond the picture's corner.
 */
function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    picture: { alignSelf: 'flex-start' },
    camera: {
      position: 'absolute',
      right: -4,
      bottom: -4,
      width: 24,
      height: 24,
      borderRadius: 12,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryFillColor,
    },
  });
}
