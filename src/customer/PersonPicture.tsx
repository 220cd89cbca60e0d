/*
 * Draws a circle of the given size: the image where there is an address, else a coloured ground
 * with a letter.
 */
import { StyleSheet, Text, View } from 'react-native';
import { KZImageView } from '../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';

interface Props {
  name?: string;
  /** The address of the picture. */
  uri?: string;
  /** 2 is female. */
  gender?: number | string;
  size?: number;
}

const GROUNDS = { female: '#7A55C7', other: '#3D6FD1' };

/** A customer's picture, or the first letter of the name. */
export function PersonPicture({ name = '', uri, gender, size = 40 }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const shape = { width: size, height: size, borderRadius: size / 2 };
  if (uri) return <KZImageView style={shape} source={{ uri }} urls={uri} />;
  // Gender may come as text, so '2' counts as female too; a missing one gets the other ground.
  const backgroundColor = Number(gender) === 2 ? GROUNDS.female : GROUNDS.other;
  // Spreading the name splits it by code points, so a leading emoji isn't cut in half; an empty
  // name leaves the ground bare.
  return (
    <View style={[styles.ground, shape, { backgroundColor }]}>
      <Text style={styles.letter}>{[...name][0]}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    ground: { alignItems: 'center', justifyContent: 'center' },
    letter: { ...texts(theme).heading, color: '#FFFFFF' },
  });
}
