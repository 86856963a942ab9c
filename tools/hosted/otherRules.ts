/** Players say themselves whether they are there, as on the local backend. */
export const databaseRules = {
  rules: {
    presence: { $player: { '.read': 'auth != null', '.write': 'auth != null && auth.uid == $player' } },
  },
};

/** Whose a picture is stands in the documents: a function of the project stores it. */
export const storageRules = `rules_version = '2';
service firebase.storage {
  match /b/{bucket}/o {
    match /{file=**} {
      allow get: if request.auth != null;
    }
  }
}
`;
