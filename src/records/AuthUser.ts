/** The account that is signed in, as its sign-in provider describes it. */
export interface AuthUser {
  readonly uid: string;
  readonly email?: string;
  readonly displayName?: string;
  readonly photoUrl?: string;
  /** Undefined for guests. */
  readonly providerId?: string;
}

/** Means that no player is signed in. */
export const emptyAuthUser: AuthUser = { uid: '' };
