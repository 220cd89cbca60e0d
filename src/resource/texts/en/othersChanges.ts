export default {
  changedMeanwhile: 'Somebody has just changed this. You now see it as it is: please check it and try again',
  partsChangedMeanwhile: 'Somebody has just changed: %{parts}. You now see it as it is: please check it and try again',
};
