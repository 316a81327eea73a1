#pragma once

struct PayRow;
class Session;

// Asks for money, in the way of the channel where the player signed in. The client credits nothing: what was
// bought comes with the player's record, once the server has taken the payment for good.
void buyForMoney(Session& session, const PayRow& pack);
