/** Players write their own presence, as on the local backend. */
export const databaseRules = {
  rules: {
    presence: {
      $player: {
        '.read': 'auth != null',
        '.write': 'auth != null && auth.uid == $player',
        '.validate': "newData.hasChildren(['status', 'last_seen'])",
        status: { '.validate': "newData.val() == 'online' || newData.val() == 'offline'" },
        last_seen: { '.validate': 'newData.isNumber()' },
        lines: { $line: { '.validate': 'newData.isBoolean() && $line.length < 40' } },
        $other: { '.validate': false },
      },
    },
  },
};

/** Phones can only read pictures. A function of the project stores them, since the documents say who owns one. */
export const storageRules = `rules_version = '2';
service firebase.storage {
  match /b/{bucket}/o {
    match /{file=**} {
      allow get: if request.auth != null;
    }
  }
}
`;
