/** Addresses below a transport's `filesAddress`. Pictures are served to anyone who has the address. */
export const fileRoutes = {
  userPicture: (userId: string, size: string) => `/pictures/users/${encodeURIComponent(userId)}/${size}`,
  customerPicture: (customerId: string, size: string) =>
    `/pictures/customers/${encodeURIComponent(customerId)}/${size}`,
  /** POST with the access token as bearer; answered with the operation's record, or a `Failure` and an error status. */
  pictureUpload: '/uploads/picture',
  fileUpload: (conversationId: string) => `/uploads/conversations/${encodeURIComponent(conversationId)}`,
};
