export default {
  changedMeanwhile:
    'Somebody has just changed this. You now see it as it is: please check it and try again',
  partsChangedMeanwhile:
    'Somebody has just changed: %{parts}. You now see it as it is: please check it and try again',
  bothChanged: 'Somebody else has just changed this too. Which one counts?',
  bothValues: '%{name}: %{theirs} (yours: %{yours})',
  keepTheirs: 'Keep theirs',
  saveYours: 'Save mine',
  othersChangesKept: 'Saved. What somebody else has just changed stays as well: %{parts}',
};
